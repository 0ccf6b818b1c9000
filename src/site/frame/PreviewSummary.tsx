/*
 * Renders a static digest of the landing: links to the first eight modules, the questions with
 * their answers, and a footer of page links. It has no state or handlers, and the answers fold by
 * means of native `details`, so the markup works as plain HTML.
 */
import { IS_OPERATOR_NAMED, OPERATOR_DETAILS } from '@/core/ownPages'
import { LANDING_FAQ } from '../content/landing'
import { MARKETING_MODULES, moduleHref } from '../content/modules'

/**
 * Each key serves as both the address and the React key. `Object.entries` keeps the order written
 * here, and the two legal pages are added after these. They are real links, since a dialog would
 * need a script.
 */
const LINKS = {
  '/crm-dlya-prom/': 'CRM для Prom',
  '/crm-dlya-rozetka/': 'CRM для Rozetka',
  '/integrations/': 'Інтеграції',
  '/compare/': 'Порівняння',
  '/blog/': 'Блог',
  '/dopomoga/': 'Довідка',
}

/** The rest of the landing in brief, below the first screen: for crawlers and for browsers without scripts. */
export const PreviewSummary = () => (
  <div className="preview-summary">
    <h2 id="modules">Можливості</h2>
    <nav>
      {MARKETING_MODULES.slice(0, 8).map(({ slug, title }) => (
        <a key={slug} href={`${moduleHref(slug)}/`}>
          {title}
        </a>
      ))}
    </nav>
    <h2 id="faq">Питання й відповіді</h2>
    {LANDING_FAQ.map(({ q, a }) => (
      <details key={q}>
        <summary>{q}</summary>
        {a}
      </details>
    ))}
    <footer>
      {Object.entries({ ...LINKS, '/terms/': 'Договір оферти', '/privacy/': 'Конфіденційність' }).map(
        ([href, label]) => (
          <a key={href} href={href}>
            {label}
          </a>
        ),
      )}
      Kordyx{IS_OPERATOR_NAMED && ` · ${OPERATOR_DETAILS.name}, РНОКПП ${OPERATOR_DETAILS.ipn}`}
    </footer>
  </div>
)
