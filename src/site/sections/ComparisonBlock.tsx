/*
 * Draws the comparison table from the content: a row for each feature, a column for each known
 * product. Cells pass through `ComparedValue`, which turns leading signs into icons. Products
 * listed as unknown get no column and are named in a line of links below, when there are any.
 */
import { Check, Minus } from 'lucide-react'
import { Fragment } from 'react'
import {
  COMPARED_PRODUCTS,
  COMPARISON_NOTE,
  COMPARISON_ROWS,
  KNOWN_PRODUCTS,
  UNKNOWN_PRODUCTS,
} from '../content/comparison'
import { SectionHead } from '../frame/primitives'

const names = COMPARED_PRODUCTS.map(({ name }) => name)
const isCompared = KNOWN_PRODUCTS.length > 1
/**
 * Three names A, B and C become `A, B і C`. With a single known product there is nothing to
 * compare, and the title says so.
 */
const TITLE = isCompared ? `${names.slice(0, -1).join(', ')} і ${names.at(-1)}` : 'Що вміє Kordyx'

/**
 * `—` becomes a minus, `✓ так` a check followed by `так`, and a bare `✓` the check alone. Other
 * text is shown unchanged, and a missing value leaves the cell empty. The icons have labels
 * because they replace the sign that held the meaning.
 */
function ComparedValue({ value = '' }: { value?: string }) {
  if (value === '—') return <Minus size={15} role="img" aria-label="немає" />
  if (!value.startsWith('✓')) return value
  return (
    <span className="compare-yes">
      <Check size={16} strokeWidth={2.6} role="img" aria-label="є" />
      {value.slice(1).trimStart()}
    </span>
  )
}

/**
 * A product's `key` also names its field in each row and its page under `/compare/`, so the three
 * must match.
 */
export function ComparisonBlock() {
  return (
    <section id="compare" className="site-section">
      <SectionHead label="Порівняння" title={TITLE} />
      <div className="compare-box">
        <table data-wide={isCompared || undefined}>
          <thead>
            <tr>
              <td />
              {KNOWN_PRODUCTS.map(({ key, name }) => (
                <th key={key} scope="col" data-product={key}>
                  {key === 'kordyx' ? <span className="kx-grad">{name}</span> : <a href={`/compare/${key}`}>{name}</a>}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {COMPARISON_ROWS.map((row) => (
              <tr key={row.f}>
                <th scope="row">{row.f}</th>
                {KNOWN_PRODUCTS.map(({ key }) => (
                  <td key={key} data-product={key}>
                    <ComparedValue value={row[key]} />
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      <p className="site-dim compare-note">{COMPARISON_NOTE}</p>
      {UNKNOWN_PRODUCTS.length > 0 && (
        <p className="site-dim compare-note">
          Що варто запитати:{' '}
          {UNKNOWN_PRODUCTS.map(({ key, name }, place) => (
            <Fragment key={key}>
              {place > 0 && ' · '}
              <a href={`/compare/${key}`}>{name}</a>
            </Fragment>
          ))}
        </p>
      )}
    </section>
  )
}
