/** A thin line over the page while something is fetched; what comes quickly never shows it. */
export default function Progress() {
  return <div className="shell-progress" role="progressbar" aria-label="Завантаження" />
}
