import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { normKey } from '@/core/format'
import { roundedRate } from '@/core/numbers'
import { takeOffTheWay } from './incomingData'
import { type IncomingGoodsRecord, shownSku, stillOnTheWay } from './stock'
import { useDollarRate, useIncoming } from './stockData'

export interface ArrivedGoods {
  sku: string
  qty: number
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
  for (const { sku, qty } of arrived) {
    const key = normKey(sku)
    articles.set(key, { sku, qty: qty + (articles.get(key)?.qty ?? 0) })
  }
  return [...articles].flatMap(([key, { sku, qty }]) => {
    const same = incoming.filter((one) => normKey(one.sku) === key && stillOnTheWay(one) > 0)
    const awaited = same.reduce((sum, one) => sum + stillOnTheWay(one), 0)
    const isFitting = qty === awaited || same.some((one) => stillOnTheWay(one) === qty)
    return same[0] ? [{ sku, qty, awaited, isFitting, name: same[0].name || shownSku(sku) }] : []
  })
}

/** Asks of goods that come in by another way whether they are those on their way; `takeOff` once they are in stock. */
export function useAnnounced(arrived: readonly ArrivedGoods[]) {
  const incoming = useIncoming().data ?? []
  const rate = useDollarRate()
  const [chosen, setChosen] = useState<Readonly<Record<string, boolean>>>({})
  const goods = announcedGoods(incoming, arrived).map((one) => ({ ...one, isMeant: chosen[one.sku] ?? one.isFitting }))
  return {
    goods,
    choose: (sku: string, isMeant: boolean) => setChosen((known) => ({ ...known, [sku]: isMeant })),
    /** What they were ordered for, in hryvnias. */
    costOf(sku: string) {
      const ordered = incoming.find((one) => normKey(one.sku) === normKey(sku) && (one.unit_cost ?? 0) > 0)
      if (!ordered?.unit_cost) return undefined
      if (ordered.currency === 'UAH') return ordered.unit_cost
      return rate && roundedRate(ordered.unit_cost * rate)
    },
    async takeOff() {
      try {
        for (const { sku, qty, isMeant } of goods) if (isMeant) await takeOffTheWay(sku, qty)
      } catch (problem) {
        const title = 'Товар на складі, але ще рахується в дорозі'
        showToast({ ok: false, title, text: `Приберіть його там: ${errorText(problem)}`, ms: 12_000 })
      }
    },
  }
}
export type Announced = ReturnType<typeof useAnnounced>
