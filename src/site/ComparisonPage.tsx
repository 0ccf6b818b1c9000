/*
 * Compares Kordyx with the one product named by the slug, in a table cut down from the shared
 * comparison rows. The slug picks a record from COMPARE_PAGES, which feeds both the page's meta
 * data and the choice of columns. An unknown slug gives a short "not found" page instead.
 */
import { useEffect } from 'react'
import { COMPARE_PAGES } from './content/comparePages'
import { COMPARISON_NOTE, COMPARISON_ROWS, KNOWN_PRODUCTS } from './content/comparison'
import { InfoPage } from './info/InfoPage'
import { setPageMeta } from './marketing/pageMeta'
import { Table } from './prose/Prose'

export default function ComparisonPage({ slug }: { slug: string }) {
  const page = COMPARE_PAGES.get(slug)
  // The hook stands before the early return because React needs the same hooks on every render;
  // hence the check for page inside it.
  useEffect(() => {
    if (page) setPageMeta({ title: page.title, description: page.desc, path: `/compare/${page.key}` })
  }, [page])
  if (!page)
    return (
      <InfoPage>
        <main className="info-missing">
          <h1>Порівняння не знайдено</h1>
          <a href="/">На головну</a>
        </main>
      </InfoPage>
    )
  // A product with no checked cell is not in KNOWN_PRODUCTS, so only the Kordyx column is left and
  // the heading changes from "vs" to what to ask the other one.
  const shown = KNOWN_PRODUCTS.filter(({ key }) => key === 'kordyx' || key === page.key)
  // Cells follow the order of shown, as the header row does, so the columns line up.
  const rows = COMPARISON_ROWS.map((row) => [row.f, ...shown.map(({ key }) => row[key] ?? '')])
  return (
    <InfoPage>
      <main>
        <a href="/">← Kordyx</a>
        <h1>{shown.length > 1 ? `Kordyx vs ${page.name}` : `Що вміє Kordyx і про що запитати в ${page.name}`}</h1>
        <Table rows={[['Функція', ...shown.map(({ name }) => name)], ...rows]} />
        <a className="info-button" href="/signup">
          Створити акаунт у Kordyx
        </a>
        <p className="info-small">
          {COMPARISON_NOTE} Можливості змінюються, тож перевіряйте їх на сайті {page.name}.
        </p>
      </main>
    </InfoPage>
  )
}
