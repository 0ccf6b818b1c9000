import type { OrderEconomicsRecord } from '../order'
import { type MoneyRow, moneyRows, profitHidden } from './finance'
import './OrderFinanceBlock.css'

interface Props {
  econ: OrderEconomicsRecord | null | undefined
  marketplace: string
  /** By its buyer. */
  isReturned?: boolean
  /** The rows alone. */
  bare?: boolean
}

/** What an order brings, and what is kept back. */
export function OrderFinanceBlock({ econ, marketplace, isReturned, bare = false }: Props) {
  if (!econ || profitHidden()) return null
  const { outcome, rows, profit } = moneyRows(econ, marketplace, isReturned)
  const block = (
    <div className="ofin">
      {outcome && <p>{outcome}</p>}
      {rows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two charges may have the same name and sum
        <Row key={index} {...row} />
      ))}
      {profit && (
        <div className="ofin-total">
          <Row {...profit} />
        </div>
      )}
    </div>
  )
  if (bare) return block
  return (
    <section className="lg-section ofin-block">
      <h3>Фінанси замовлення</h3>
      {block}
    </section>
  )
}

const Row = ({ label, title, mark, value, more, look }: MoneyRow) => (
  <div className="ofin-row">
    <span title={title}>{label}</span>
    {mark && <small title={mark.title}>{mark.text}</small>}
    <b data-look={look}>
      {value}
      {more && <i>{more}</i>}
    </b>
  </div>
)
