/*
 * Shows the money tied up in parcels that buyers have not collected, split into cash on delivery
 * and prepaid, and below it the balances of the accounts. The parcels come with the buyout feed,
 * which the whole card waits for; the balances come from the cash feed and may arrive later or
 * fail without taking the parcels away. The buyout rate of the same answer turns the cash on
 * delivery into an expected sum. The buttons for the places of parcels lead to the orders,
 * filtered by delivery state.
 */
import { type ReactNode, useState } from 'react'
import type { Feed } from '@/core/api/useFeed'
import { formatPercent } from '@/core/figures'
import { formatNumber, pluralUk } from '@/core/format'
import { handOff } from '@/core/handoff'
import { shortFop } from '@/core/shopNames'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { bankName } from '@/shops/incomings'
import type { BuyoutRecord, CashflowRecord, ParcelsOnTheWay } from '../feeds'
import { Awaited, Dot, FeedProblem, MoneyFigure, OverviewCard, type Pages, Skeleton } from '../overview/OverviewCard'
import './parcels.css'

const ACCENT = 'var(--viz-series-1)'
/**
 * Each delivery value does two jobs: it is the field of cod that holds the sum, and the filter
 * handed to the orders page. Renaming one means changing both uses.
 */
const PLACES = [
  { delivery: 'in_transit', label: 'в дорозі', op: 1 },
  { delivery: 'arrived', label: 'у відділенні', op: 0.4 },
] as const

interface Parcels {
  sum: number
  count: number
}
/**
 * The prefix picks the set of fields: an empty one reads in_transit and arrived, the other
 * prepaid_in_transit and prepaid_arrived. Counts have the ending _n, and a missing field adds 0.
 */
const parcelsOf = (cod: ParcelsOnTheWay, kind: '' | 'prepaid_'): Parcels => ({
  sum: (cod[`${kind}in_transit`] ?? 0) + (cod[`${kind}arrived`] ?? 0),
  count: (cod[`${kind}in_transit_n`] ?? 0) + (cod[`${kind}arrived_n`] ?? 0),
})
const parcelsText = (count: number) => `${formatNumber(count)} ${pluralUk(count, 'посилка', 'посилки', 'посилок')}`

/**
 * The filter is handed over together with the navigation, which goes in as a callback for handOff
 * to run.
 */
const openOrdersWithDelivery = (onNavigate: Pages['onNavigate'], delivery: string) =>
  handOff('orders-filter', { delivery }, () => onNavigate('orders'))

export function MoneyInTransitCard(props: Pages & { buyout: Feed<BuyoutRecord>; cash: Feed<CashflowRecord> }) {
  const { buyout, cash, onNavigate, hasPage } = props
  const M = useMoneyFormat()
  // This return has to stay below useMoneyFormat, since hooks must run in the same order whether
  // or not there is data.
  if (!buyout.data)
    return (
      <OverviewCard title="Гроші в дорозі">
        <Awaited feed={buyout}>
          <Skeleton h={28} w="50%" />
          <Skeleton h={11} w="65%" />
          <Skeleton h={4} r={2} />
        </Awaited>
      </OverviewCard>
    )

  // An answer without cod is read as one with no parcels, so every sum below is 0.
  const { cod = {}, pct } = buyout.data
  const [toCome, prepaid] = [parcelsOf(cod, ''), parcelsOf(cod, 'prepaid_')]
  // Decided by money and not by count: parcels whose sums are all 0 do not open the total.
  const hasParcels = toCome.sum + prepaid.sum > 0
  // Empty takes both no parcels and no positive balance; a balance that has not been read counts
  // as 0. With money in the accounts the empty text is dropped and the balances stand alone.
  const isEmpty = !hasParcels && (cash.data?.totals.balance ?? 0) <= 0
  // The expected sum is the cash on delivery times the buyout rate: 10 000 at 85 % gives about 8
  // 500. Without a rate a plain sentence takes its place. Prepaid money is left out of this
  // estimate, as it has already been received.
  return (
    <OverviewCard title={isEmpty ? 'Гроші в дорозі' : 'Посилки в дорозі'} className="ov-transit" stale={buyout.isStale}>
      {isEmpty && <p className="ov-empty">Посилок з наложкою в дорозі немає</p>}
      {hasParcels && (
        <div>
          <p className="ov-label">Усього в посилках у покупців</p>
          <p className="ov-figure">
            <MoneyFigure sum={toCome.sum + prepaid.sum} />
          </p>
          <p className="ov-note">{parcelsText(toCome.count + prepaid.count)} ще не забрали</p>
        </div>
      )}
      {toCome.sum > 0 && (
        <ParcelRow color={ACCENT} label="Післяплата — гроші ще прийдуть" {...toCome}>
          <p className="ov-note">
            {typeof pct === 'number'
              ? `очікуємо ≈ ${M.money((toCome.sum * pct) / 100)} з урахуванням викупу ${formatPercent(pct)}`
              : 'прийдуть, коли покупці заберуть посилки'}
          </p>
          <p className="ov-transit-places">
            {PLACES.map(({ delivery, label, op }) => (
              <button
                key={delivery}
                type="button"
                title="Відкрити ці замовлення"
                disabled={!hasPage('orders')}
                onClick={() => openOrdersWithDelivery(onNavigate, delivery)}
              >
                <Dot color={ACCENT} op={op} />
                {label} {M.money(cod[delivery])}
              </button>
            ))}
          </p>
        </ParcelRow>
      )}
      {prepaid.sum > 0 && (
        <ParcelRow color="var(--text-3)" label="Передоплата — гроші вже у вас" {...prepaid}>
          <p className="ov-note">якщо покупець не забере — гроші доведеться повернути</p>
        </ParcelRow>
      )}
      {cash.data && <Balances {...cash.data} />}
      <FeedProblem feed={cash} what="залишки на рахунках" />
    </OverviewCard>
  )
}

/**
 * The frame shared by both kinds of parcels: label, sum and count on one line, with the caller's
 * notes below.
 */
function ParcelRow({
  color,
  label,
  sum,
  count,
  children,
}: Parcels & { color: string; label: string; children: ReactNode }) {
  const M = useMoneyFormat()
  return (
    <div className="ov-transit-row">
      <div className="ov-line">
        <span className="ov-name">
          <Dot color={color} />
          {label}
        </span>
        <span className="ov-transit-sum">
          <b className="ov-num">{M.money(sum)}</b> <span className="ov-muted">{parcelsText(count)}</span>
        </span>
      </div>
      {children}
    </div>
  )
}

function Balances({ totals: { balance = 0 }, shops, unread = [] }: CashflowRecord) {
  const M = useMoneyFormat()
  const [isUnfolded, unfold] = useState(false)
  // Shops with nothing in their accounts are not listed, and the button to unfold appears only
  // when at least two remain, since one would merely repeat the total.
  const funded = shops.filter((shop) => shop.balance.total > 0)
  // An account that could not be read keeps the block on screen even at a zero balance, because
  // the total is then incomplete and the notes below say whose money it lacks.
  if (balance <= 0 && unread.length === 0) return null
  return (
    <div className="ov-foot ov-balances">
      <div className="ov-line">
        <span>
          На рахунках
          {funded.length > 1 && (
            <>
              {' · '}
              <button type="button" className="ov-link" aria-expanded={isUnfolded} onClick={() => unfold(!isUnfolded)}>
                {isUnfolded ? 'згорнути' : 'по ФОПах'}
              </button>
            </>
          )}
        </span>
        <b className="ov-num">{M.money(balance)}</b>
      </div>
      {isUnfolded &&
        funded.map((shop) => (
          <div key={shop.shop_id} className="ov-line" data-tone="quiet">
            <span className="ov-cut">{shortFop(shop.shop_name)}</span>
            <span className="ov-num">{M.money(shop.balance.total)}</span>
          </div>
        ))}
      {unread.map(({ shop_name, provider }) => (
        <p key={`${shop_name} ${provider}`} className="ov-note">
          без {bankName(provider)} {shortFop(shop_name)}: ключ протух
        </p>
      ))}
    </div>
  )
}
