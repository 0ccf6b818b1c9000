import './ServerSilentNotice.css'

/** The session could not be checked: without a word it would look as if the person had been signed out. */
export default function ServerSilentNotice() {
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
