import './pickPage.css'

/** What is there before the list comes: the build writes it into the page. */
export default function PickPage() {
  return (
    <>
      <header>
        <div>
          <h1>Список для комірника</h1>
          <button type="button" id="to-check" />
          <p id="state" aria-live="polite">
            Завантаження…
          </p>
          <progress id="progress" max={1} value={0} aria-label="Запаковано" />
        </div>
      </header>
      <main id="orders" />
      <p id="notice" role="status" />
    </>
  )
}
