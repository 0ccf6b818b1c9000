import { useCallback, useState } from 'react'
import type { MasterStockRecord } from '../stock'
import { displayNameOf, type NamesLanguage } from '../stockList'

export interface DropperSelection {
  /** Names by article, in the order in which the rows were ticked. It outlasts pages and filters. */
  names: ReadonlyMap<string, string>
  pageSize: number
  /** How many of the page's rows are ticked. */
  here: number
  hasWholePage: boolean
  /** The page answers an earlier search or filter: it cannot be ticked as a whole. */
  isPageOld: boolean
  toggle: (sku: string, name: string) => void
  addPage: () => void
  removePage: () => void
  clear: () => void
}

/** The goods for a dropper's link. */
export function useDropperSelection(
  page: readonly MasterStockRecord[],
  isPageOld: boolean,
  language: NamesLanguage,
): DropperSelection {
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map())
  const toggle = useCallback((sku: string, name: string) => {
    setNames((before) => {
      const next = new Map(before)
      return next.delete(sku) ? next : next.set(sku, name)
    })
  }, [])
  const here = page.filter(({ sku }) => names.has(sku)).length
  return {
    names,
    pageSize: page.length,
    here,
    hasWholePage: here === page.length,
    isPageOld,
    toggle,
    addPage: () =>
      setNames(new Map([...names, ...page.map((row) => [row.sku, displayNameOf(row, language)] as const)])),
    removePage: () => setNames(new Map([...names].filter(([sku]) => !page.some((row) => row.sku === sku)))),
    clear: () => setNames(new Map()),
  }
}
