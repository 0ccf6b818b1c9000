/*
 * Shows the figures of one ad set under its table row: budget, spend, buyouts, profit and a small
 * bar chart of recent spend. Sums follow the campaign's currency, except profit and the converted
 * spend, which are in hryvnias.
 */
import { dotted } from '@/core/format'
import { adsFormatMoney, adsFormatUah } from '../adsFormat'
import { type AdCampaignItemRecord, profitTone } from '../campaign'
import { Figure } from '../hub/parts'

const [WIDTH, HEIGHT] = [140, 28]

interface Props {
  item: AdCampaignItemRecord
  currency: string
}

function SpendSparkline({ item: { series }, currency }: Props) {
  // Fourteen days in 140 pixels give slots of 10, each holding a bar 8 wide with a pixel free on
  // either side.
  const slot = WIDTH / series.length
  // The floor of 1 keeps the division below from being by zero when nothing was spent.
  const tallest = Math.max(1, ...series.map(([spend]) => spend))
  return (
    <svg className="ah-spend-chart" width={WIDTH} height={HEIGHT} role="img" aria-label="Витрата за 14 днів">
      {series.map(([spend, orders], place) => {
        // The series runs from oldest to newest, so the last entry is today: of 14, place 0 is 13
        // days ago.
        const daysAgo = series.length - 1 - place
        const day = ['сьогодні', 'вчора'][daysAgo] ?? `${daysAgo} дн. тому`
        // With a tallest day of 200, a spend of 50 gets 7 pixels; a spend of 1 would get 0.14 and
        // is lifted to 2, so it still stands out from the 1-pixel line of an empty day.
        const height = spend > 0 ? Math.max(2, (spend / tallest) * HEIGHT) : 1
        return (
          <rect
            key={day}
            x={place * slot + 1}
            y={HEIGHT - height}
            width={slot - 2}
            height={height}
            data-day={spend > 0 && (orders > 0 ? 'ordered' : 'spent')}
          >
            <title>{`${day}: ${adsFormatMoney(spend, currency)}${orders > 0 ? `, замовлень ${orders}` : ''}`}</title>
          </rect>
        )
      })}
    </svg>
  )
}

export function AdSetDetail({ item, currency }: Props) {
  const { refused, in_transit, canceled, profit_uah } = item
  return (
    <div className="ah-columns">
      <Figure label="Бюджет на день" note="окрема група в Ads Manager">
        {adsFormatMoney(item.daily_budget, currency)}
      </Figure>
      <Figure
        label="Витрата всього"
        note={currency === 'UAH' ? 'у гривнях' : `≈ ${adsFormatUah(item.spend_uah)} за сьогоднішнім курсом НБУ`}
      >
        {adsFormatMoney(item.spend, currency)}
      </Figure>
      <Figure
        label="Викуплено"
        note={dotted(refused && `відмова ${refused}`, `в дорозі ${in_transit}`, canceled && `скасовано ${canceled}`)}
      >
        {item.delivered} з {item.orders}
      </Figure>
      <Figure label="Прибуток" ink={profitTone(profit_uah)} note="після реклами, собівартості, доставки">
        {adsFormatUah(profit_uah)}
      </Figure>
      <Figure label="Витрата за 14 днів" note="Яскравий стовпчик — день із замовленням">
        <SpendSparkline item={item} currency={currency} />
      </Figure>
    </div>
  )
}
