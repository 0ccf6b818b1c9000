/*
 * Lists the goods whose own prices differ between the two marketplaces, seen from one side: first
 * those dearer here, then those cheaper here. The side decides which list is which, the wording
 * and the sign of the gap, while the columns stay Prom first, Rozetka second.
 */
import { formatUah } from '@/core/format'
import type { CrossMarketplaceOverview, PriceGap } from '../feeds'
import { marketplaceColor } from '../marketplaces'
import { priceGapText, SIDES, type Side } from './overlap'

/** The goods whose price here differs from the seller's own price there. */
export function PriceGaps({ data, here }: { data: CrossMarketplaceOverview; here: Side }) {
  const { locative, other } = SIDES[here]
  // Overpriced there is the same as cheaper here. For Prom, the dearer goods come from
  // `overpriced_on_prom` and the cheaper from `overpriced_on_rozetka`; for Rozetka they swap.
  const [dearer, cheaper] = [data[`overpriced_on_${here}`], data[`overpriced_on_${other}`]]
  // The note replaces the whole table only if both lists are empty; one empty list just loses its
  // group.
  if (dearer.length + cheaper.length === 0)
    return <p className="ov-note">Ціни синхронізовані — різниця менше 5% по всіх SKU</p>
  return (
    <>
      <p className="ov-note">
        Обидві ціни — ваші: той самий товар (той самий артикул) у вашому магазині на Prom і на Розетці, ціна з
        урахуванням знижки, лише товари в наявності. «Різниця» — наскільки ваша ціна на {locative} вища (+) чи нижча (−)
        за вашу ціну на {SIDES[other].locative}.
      </p>
      <table className="ov-table ov-gaps">
        <thead>
          <tr>
            <th scope="col">Товар</th>
            {(['prom', 'rozetka'] as const).map((side) => (
              <th key={side} scope="col" style={side === here ? { color: marketplaceColor(side) } : undefined}>
                Ціна {SIDES[side].name}
                {side === here && ' · тут'}
              </th>
            ))}
            <th scope="col">Різниця</th>
          </tr>
        </thead>
        <GapList kind="dearer" title={`Ти дорожчий на ${locative} — можна знизити`} items={dearer} here={here} />
        <GapList kind="cheaper" title={`Ти дешевший на ${locative} — можна підняти`} items={cheaper} here={here} />
      </table>
    </>
  )
}

/**
 * Each kind gets a table body of its own, so the heading row belongs to its group. At most five
 * goods are shown, the first ones in the order they came.
 */
function GapList(props: { kind: 'dearer' | 'cheaper'; title: string; items: readonly PriceGap[]; here: Side }) {
  const { kind, title, items, here } = props
  if (items.length === 0) return null
  // The heading spans the four columns of the table above: a column added there has to be added
  // here as well. Comparing the length with 0 gives false for missing notes, so nothing is drawn
  // for them.
  return (
    <tbody data-kind={kind}>
      <tr>
        <th scope="rowgroup" colSpan={4}>
          {title}
        </th>
      </tr>
      {items.slice(0, 5).map((item) => (
        <tr key={`${item.name} ${item.prom_price}`}>
          <th scope="row">
            <div className="ov-cut" title={item.name}>
              {item.name}
            </div>
            {item.notes?.length > 0 && <div className="ov-note">{item.notes.join(' · ')}</div>}
          </th>
          <td>{formatUah(item.prom_price)}</td>
          <td>{formatUah(item.rozetka_price)}</td>
          <td>{priceGapText(item, here)}%</td>
        </tr>
      ))}
    </tbody>
  )
}
