import { useEffect, useEffectEvent, useState } from 'react'
import { showToast } from '@/core/events'
import { merged } from '@/core/merged'
import { latinKeys } from '@/ui_kit/latinKeys'
import { findSellable } from './sellableData'
import type { SellableItem } from './stock'

type Find = (text: string) => Promise<readonly SellableItem[]>

const itemNamed = (items: readonly SellableItem[], code: string) =>
  items.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())

/** The goods that a scanned code means: by their article, or as the only ones that the search found. */
export async function findScanned(code: string, find: Find): Promise<SellableItem | undefined> {
  const items = await find(code)
  const latin = latinKeys(code)
  // The search also finds what only looks the same: "B-12" for the label "D-12", which arrives as "В-12".
  const item = itemNamed(items, code) ?? (latin === code ? undefined : itemNamed(await find(latin), latin))
  return item ?? (items.length === 1 ? items[0] : undefined)
}

/** These articles as they are sold now, each as it was asked for. What isn't found is missing: nothing similar takes its place. */
export async function askGoods(articles: readonly string[], find: Find): Promise<SellableItem[]> {
  async function ask(sku: string) {
    const item = itemNamed(await find(sku), sku)
    return item ? [{ ...item, sku }] : []
  }
  return (await Promise.all([...new Set(articles)].map((sku) => ask(sku).catch(() => [])))).flat()
}

export type PickedGoods = Pick<SellableItem, 'name'> & { sku: string | null; price: number | null }
interface FilledLine {
  /** What was picked for it, as the ФОП that sells has it. */
  goods?: PickedGoods
}
export const pickedArticles = (lines: readonly FilledLine[]) => lines.flatMap(({ goods }) => goods?.sku ?? [])
/** The lines of a paper with the goods as they are now; what somebody has typed over them stays. */
export const filledAnew = <Line extends FilledLine>(
  lines: readonly Line[],
  items: readonly SellableItem[],
  fill: (line: Line, goods: PickedGoods) => Line,
): Line[] =>
  lines.map((line) => {
    const now = items.find(({ sku }) => sku === line.goods?.sku)
    return line.goods && now ? merged(fill(line, line.goods), line, fill(line, now)).value : line
  })

const LONGEST_MS = 5_000
const UNREAD_PRICES = { ok: false, title: 'Не всі ціни цього ФОПа прочиталися', text: 'Перевірте ціни товарів' }

/**
 * Goods are called, look and cost as at the ФОП that sells them. When another one does from now on, `onGoods` hears what
 * they are there; what somebody has typed himself is to stay. True while they are still asked for.
 */
export function useSellerGoods(
  shopId: number | undefined,
  articles: readonly string[],
  onGoods: (items: readonly SellableItem[]) => void,
): boolean {
  const [askedFor, setAskedFor] = useState(shopId)
  const ask = useEffectEvent(async () => {
    const items = await askGoods(articles, (text) => findSellable(text, 5, shopId, AbortSignal.timeout(LONGEST_MS)))
    return { items, isWhole: items.length === new Set(articles).size }
  })
  const hear = useEffectEvent(onGoods)
  useEffect(() => {
    if (shopId === askedFor) return
    let isLate = false
    void ask().then(({ items, isWhole }) => {
      if (isLate) return
      if (!isWhole) showToast(UNREAD_PRICES)
      hear(items)
      setAskedFor(shopId)
    })
    return () => {
      isLate = true
    }
  }, [shopId, askedFor])
  return shopId !== askedFor && articles.length > 0
}
