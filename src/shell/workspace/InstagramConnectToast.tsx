import { useEffect } from 'react'
import { showToast } from '@/core/events'
import { pickLang } from '@/core/lang'
import { dropAddressParameters } from '../address'

const INSTAGRAM_CONNECT_REASONS = {
  no_code: () => pickLang('Доступ не надано в Instagram', 'Access was not granted in Instagram'),
  bad_state: () => pickLang('Посилання застаріло — спробуйте ще раз', 'The link has expired — please try again'),
  token: () =>
    pickLang('Instagram не видав доступ — спробуйте ще раз', 'Instagram did not grant access — please try again'),
}
const isReason = (reason: string | null): reason is keyof typeof INSTAGRAM_CONNECT_REASONS =>
  reason !== null && Object.hasOwn(INSTAGRAM_CONNECT_REASONS, reason)

/** Says how connecting Instagram ended, when the address brings the result. */
export default function InstagramConnectToast() {
  useEffect(() => {
    const query = new URLSearchParams(location.search)
    const result = query.get('ig')
    if (result !== 'connected' && result !== 'error') return
    const reason = query.get('reason')
    dropAddressParameters('ig', 'reason')
    const timer = setTimeout(() => {
      if (result === 'connected')
        showToast({
          ok: true,
          title: pickLang('Instagram підключено', 'Instagram connected'),
          text: pickLang(
            'Директ і коментарі зʼявляться в розділі «Чати» за кілька хвилин.',
            'Direct messages and comments will appear in Chats within a few minutes.',
          ),
        })
      else
        showToast({
          ok: false,
          title: pickLang('Instagram не підключено', 'Instagram was not connected'),
          text: INSTAGRAM_CONNECT_REASONS[isReason(reason) ? reason : 'token'](),
        })
    }, 400)
    return () => clearTimeout(timer)
  }, [])
  return null
}
