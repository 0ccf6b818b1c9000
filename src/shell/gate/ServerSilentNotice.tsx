import { useEffect } from 'react'
import { getToken } from '@/core/api/browserSession'
import { hasUnsaved } from '@/core/unsaved'
import { readSessionUser } from '../boot/startData'
import './ServerSilentNotice.css'

const AGAIN_MS = 10_000

/** The session could not be checked: without a word it would look as if the person had been signed out. */
export default function ServerSilentNotice() {
  useEffect(() => {
    const look = () =>
      readSessionUser(getToken() ?? '').then(
        () => hasUnsaved() || location.reload(),
        () => {},
      )
    const timer = setInterval(look, AGAIN_MS)
    return () => clearInterval(timer)
  }, [])
  return (
    <div className="server-silent" role="alert">
      <p>
        <b>Сервер не відповідає.</b> Ваш вхід збережено: спробуйте ще раз за хвилину.
      </p>
      <button type="button" onClick={() => location.reload()}>
        Спробувати ще раз
      </button>
    </div>
  )
}
