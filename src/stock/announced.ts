import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { dotted, normKey } from '@/core/format'
import { roundedRate } from '@/core/numbers'
import { dayWithYear } from './expiry'
import { priceText, receiveOnTheWay, takeOffTheWay } from './incomingData'
import { type IncomingGoodsRecord, type StockWriteResult, shownSku, stillOnTheWay } from './stock'
import { useDollarRate, useIncoming } from './stockData'

export interface ArrivedGoods {
  sku: string
  qty: number
  /** Nobody has said more of them than how many they are: what was ordered tells their price. */
  isOnlyCounted?: boolean
}
/** What has come, and was ordered once and is still awaited: it would be taken in a second time. */
export interface AnnouncedGoods extends ArrivedGoods {
  id: number
  name: string
  awaited: number
  /** From whom and for how much, where the same was ordered more than once. */
  terms: string
  /** So many have come as were ordered this once alone, or as are awaited in all. */
  isFitting: boolean
}

const termsOf = (order: IncomingGoodsRecord) =>
  dotted(order.supplier_name, order.unit_cost !== undefined && priceText(order), dayWithYear(order.ordered_at))

export function announcedGoods(
  incoming: readonly IncomingGoodsRecord[],
  arrived: readonly ArrivedGoods[],
): AnnouncedGoods[] {
  const articles = new Map<string, ArrivedGoods>()
  for (const { sku, qty, isOnlyCounted } of arrived) {
    const key = normKey(sku)
    articles.set(key, { sku, qty: qty + (articles.get(key)?.qty ?? 0), isOnlyCounted })
  }
  return [...articles].flatMap(([key, { sku, qty, isOnlyCounted }]) => {
    const same = incoming.filter((one) => normKey(one.sku) === key && stillOnTheWay(one) > 0)
    const isAll = qty === same.reduce((sum, one) => sum + stillOnTheWay(one), 0)
    const alike = same.filter((one) => stillOnTheWay(one) === qty)
    return same.map((one) => ({
      ...{ sku, qty, isOnlyCounted, id: one.id, name: one.name || shownSku(sku), awaited: stillOnTheWay(one) },
      terms: same.length > 1 ? termsOf(one) : '',
      isFitting: isAll || (alike.length === 1 && alike[0] === one),
    }))
  })
}

/** Asks of goods that come in by another way whether they are those on their way; `takeOff` once they are in stock. */
export function useAnnounced(arrived: readonly ArrivedGoods[]) {
  const orders = useIncoming().data ?? []
  const rate = useDollarRate()
  const [chosen, setChosen] = useState<Readonly<Record<number, boolean>>>({})
  const goods = announcedGoods(orders, arrived).map((one) => ({ ...one, isMeant: chosen[one.id] ?? one.isFitting }))
  const asOrdered = goods.filter(({ isMeant, isOnlyCounted }) => isMeant && isOnlyCounted)
  const besideThem = goods.flatMap(({ id, isMeant, isOnlyCounted }) => (isMeant && !isOnlyCounted ? id : []))
  return {
    goods,
    /** What comes in by the other way is on its way too: without a typed cost, it costs what it was ordered for. */
    incoming: besideThem.length > 0 ? besideThem : undefined,
    choose: (id: number, isMeant: boolean) => setChosen((known) => ({ ...known, [id]: isMeant })),
    /** What they were ordered for, in hryvnias, else what is known of them. Where that was several prices, none is theirs yet. */
    costOf({ sku, cost }: { sku: string; cost?: number | null }) {
      const ordered = orders.filter((one) => normKey(one.sku) === normKey(sku) && (one.unit_cost ?? 0) > 0)
      const [first] = ordered
      if (!first?.unit_cost) return cost
      if (new Set(ordered.map(priceText)).size > 1) return undefined
      return first.currency === 'UAH' ? first.unit_cost : rate ? roundedRate(first.unit_cost * rate) : cost
    },
    /** What the other way is to bring in: `takeOff` brings the rest as it was ordered. */
    besides: <Item extends ArrivedGoods>(items: readonly Item[]): Item[] =>
      items.flatMap((item) => {
        const ordered = asOrdered.filter(({ sku }) => normKey(sku) === normKey(item.sku))
        const qty = item.qty - ordered.reduce((sum, { awaited }) => sum + awaited, 0)
        return qty > 0 ? { ...item, qty } : []
      }),
    /** Gives what has come in last. The user has been told of what has failed. */
    async takeOff(): Promise<{ last?: StockWriteResult; hasFailed: boolean }> {
      let last: StockWriteResult | undefined
      let hasFailed = false
      const left = new Map(goods.map(({ sku, qty }) => [sku, qty]))
      for (const one of goods.filter(({ isMeant }) => isMeant)) {
        const isToCome = asOrdered.includes(one)
        const qty = Math.min(left.get(one.sku) ?? 0, one.awaited)
        left.set(one.sku, (left.get(one.sku) ?? 0) - qty)
        try {
          if (isToCome) last = (await receiveOnTheWay(one.id, qty)) ?? last
          else await takeOffTheWay(one.id, qty)
        } catch (problem) {
          hasFailed = true
          const title = isToCome ? 'Товар ще в дорозі' : 'Товар на складі, але ще рахується в дорозі'
          const text = `${isToCome ? 'Оприбуткуйте' : 'Приберіть'} його там: ${errorText(problem)}`
          showToast({ ok: false, title: `${title}: ${one.name}`, text, ms: 12_000 })
        }
      }
      return { last, hasFailed }
    },
  }
}
export type Announced = ReturnType<typeof useAnnounced>
