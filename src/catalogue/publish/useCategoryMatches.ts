import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { namedFields } from '@/core/api/fieldRefusals'
import type { CategoryMatchRecord, CategoryRecord } from '../marketCategories'
import { type CategoryMarket, type ChosenOffers, suggestCategories } from './publishData'

/**
 * The marketplace's categories for the chosen offers. They are asked for once, as soon as there is a shop to ask for;
 * an answer that comes after `shopId` has changed is dropped.
 */
export function useCategoryMatches(market: CategoryMarket, { feedId, offerIds }: ChosenOffers, shopId?: number) {
  const [rows, setRows] = useState<readonly CategoryMatchRecord[] | null>(null)
  const [isChosen, setChosen] = useState(false)
  const [failed, setFailed] = useState<{ shopId: number; text: string } | null>(null)
  if (failed && failed.shopId !== shopId) setFailed(null)
  const isDue = rows === null && failed === null

  useEffect(() => {
    if (!shopId || !isDue) return
    let isWanted = true
    suggestCategories(market, { feedId, offerIds }, shopId).then(
      (found) => isWanted && setRows(found),
      (problem) => isWanted && setFailed({ shopId, text: errorText(problem, namedFields) }),
    )
    return () => {
      isWanted = false
    }
  }, [market, feedId, offerIds, shopId, isDue])

  return {
    market,
    rows,
    error: failed?.text,
    retry: () => setFailed(null),
    /** By hand. */
    isChosen,
    choose: (row: CategoryMatchRecord, category: CategoryRecord) => {
      setChosen(true)
      setRows(rows?.map((one) => (one === row ? { ...row, [market]: category } : one)) ?? null)
    },
  }
}
export type CategoryMatches = ReturnType<typeof useCategoryMatches>
