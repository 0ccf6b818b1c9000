import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { normKey } from '@/core/format'
import { roundedRate } from '@/core/numbers'
import { receiveOnTheWay, takeOffTheWay } from './incomingData'
import { type IncomingGoodsRecord, type StockWriteResult, shownSku, stillOnTheWay } from './stock'
import { useDollarRate, useIncoming } from './stockData'

export interface ArrivedGoods {
  sku: string
  qty: number
  /** Nobody has said more of them than how many they are: what was ordered tells their price. */
  isOnlyCounted?: boolean
}
/** What has come, and is still awaited as well: it would be taken in a second time. */
export interface AnnouncedGoods extends ArrivedGoods {
  name: string
  awaited: number
  /** So many have come as were ordered at once, or as are awaited in all. */
  isFitting: boolean
}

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
    const awaited = same.reduce((sum, one) => sum + stillOnTheWay(one), 0)
    const isFitting = qty === awaited || same.some((one) => stillOnTheWay(one) === qty)
    return same[0] ? [{ sku, qty, isOnlyCounted, awaited, isFitting, name: same[0].name || shownSku(sku) }] : []
  })
}

/** Asks of goods that come in by another way whether they are those on their way; `takeOff` once they are in stock. */
export function useAnnounced(arrived: readonly ArrivedGoods[]) {
  const incoming = useIncoming().data ?? []
  const rate = useDollarRate()
  const [chosen, setChosen] = useState<Readonly<Record<string, boolean>>>({})
  const goods = announcedGoods(incoming, arrived).map((one) => ({ ...one, isMeant: chosen[one.sku] ?? one.isFitting }))
  const asOrdered = goods.filter(({ isMeant, isOnlyCounted }) => isMeant && isOnlyCounted)
  return {
    goods,
    /** What comes in by the other way is on its way too: without a typed cost, it costs what it was ordered for. */
    as_ordered: goods.some(({ isMeant, isOnlyCounted }) => isMeant && !isOnlyCounted),
    choose: (sku: string, isMeant: boolean) => setChosen((known) => ({ ...known, [sku]: isMeant })),
    /** What they were ordered for, in hryvnias. */
    costOf(sku: string) {
      const ordered = incoming.find((one) => normKey(one.sku) === normKey(sku) && (one.unit_cost ?? 0) > 0)
      if (!ordered?.unit_cost) return undefined
      if (ordered.currency === 'UAH') return ordered.unit_cost
      return rate && roundedRate(ordered.unit_cost * rate)
    },
    /** What the other way is to bring in: `takeOff` brings the rest as it was ordered. */
    besides: <Item extends ArrivedGoods>(items: readonly Item[]): Item[] =>
      items.flatMap((item) => {
        const ordered = asOrdered.find(({ sku }) => normKey(sku) === normKey(item.sku))
        if (!ordered) return item
        return item.qty > ordered.awaited ? { ...item, qty: item.qty - ordered.awaited } : []
      }),
    /** Gives what has come in last. The user has been told of what has failed. */
    async takeOff(): Promise<{ last?: StockWriteResult; hasFailed: boolean }> {
      let last: StockWriteResult | undefined
      let hasFailed = false
      for (const one of goods.filter(({ isMeant }) => isMeant)) {
        const isToCome = asOrdered.includes(one)
        try {
          if (isToCome) last = await receiveOnTheWay(one.sku, Math.min(one.qty, one.awaited))
          else await takeOffTheWay(one.sku, one.qty)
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
