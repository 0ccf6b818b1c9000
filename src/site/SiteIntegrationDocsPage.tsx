/*
 * Shows the API reference for connecting a site, a Markdown document imported as a raw string. It
 * has its own paper-like page and style sheet instead of the marketing layout, and a footer with
 * the error codes and the request rate to keep to.
 */
import { Prose } from './prose/Prose'
import './prose/paper.css'
import docs from './reference/siteIntegration.md?raw'

export default function SiteIntegrationDocsPage() {
  return (
    <div className="site-paper">
      <main>
        <header>
          <h1>Kordyx API</h1>
          <span className="label">Інтеграція сайту</span>
        </header>
        <Prose source={docs} />
        <footer>
          Помилки: <code>401</code> — невірний або відсутній ключ, <code>400</code> — некоректне тіло запиту.
          Надсилайте, будь ласка, не більше 10 запитів на секунду.
        </footer>
      </main>
    </div>
  )
}
