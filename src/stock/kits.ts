import { useMemo } from 'react'
import type { ProductKitRecord } from '@/catalogue/productKit'
import { useRead } from '@/core/api/reads'
import type { Question } from '@/core/askFirst'
import { normKey } from '@/core/format'
import '@/catalogue/catalogueContract'
import { shownSku } from './stock'

export type KitParts = ProductKitRecord['components']
const NONE: ReadonlyMap<string, KitParts> = new Map()

/** The parts of each set, by its article. Only with shared stock: else a set has pieces of its own. */
export function useKitParts(isNeeded = true): ReadonlyMap<string, KitParts> {
  const { data } = useRead(isNeeded ? '/api/product-kits' : null, { revalidateOnFocus: false })
  return useMemo(
    () =>
      data?.stock_sync_enabled ? new Map(data.items.map(({ sku, components }) => [normKey(sku), components])) : NONE,
    [data],
  )
}

export const partsText = (parts: KitParts) => parts.map(({ sku, name, qty }) => `${name || sku} × ${qty}`).join(', ')

/** A set that is written off takes its parts along: whoever has only opened it still has them. */
export const writeOffQuestion = (sku: string, parts: KitParts): Question => ({
  title: `Списати 1 комплект ${shownSku(sku)} з усім, що в ньому?`,
  text: `Зі складу підуть: ${partsText(parts)}. Якщо набір лише розібрали, не списуйте нічого: усе з нього вже рахується окремо.`,
  verb: 'Списати',
})
