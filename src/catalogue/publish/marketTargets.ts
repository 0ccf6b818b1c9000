/*
 * Works out where offers would go: the shop, its category matches and, for Prom, a group. Choices
 * by hand are kept as ids, and the defaults are derived on each render, so they appear once the
 * lists have loaded.
 */
import { useState } from 'react'
import { startingShop, useShops } from '@/core/shop'
import { usePromGroups } from '../marketCategoriesData'
import type { CategoryMarket, ChosenOffers } from './publishData'
import { useCategoryMatches } from './useCategoryMatches'

/** The shop and the categories that offers would go to. Nothing is asked while its tab is not shown. */
export function useMarketTarget(market: CategoryMarket, offers: ChosenOffers, isShown: boolean) {
  // A shop without an is_active value counts as active; just an explicit false removes it.
  const shops = useShops().shops?.filter((shop) => shop[`has_${market}`] && shop.is_active !== false) ?? []
  const [chosenId, setChosenId] = useState<number>()
  const shopId = chosenId ?? startingShop(shops)?.id
  const matches = useCategoryMatches(market, offers, isShown ? shopId : undefined)
  return { shops, shopId, chooseShop: (id: number) => setChosenId(id), matches }
}
export type MarketTarget = ReturnType<typeof useMarketTarget>

/** Prom also wants a group of the shop's site. */
export function usePromTarget(offers: ChosenOffers, isShown: boolean) {
  const target = useMarketTarget('prom', offers, isShown)
  const { data, error: groupsError } = usePromGroups(isShown ? target.shopId : undefined)
  const groups = data?.groups ?? []
  const [chosenId, chooseGroup] = useState<number>()
  // A choice by hand wins, then the first group without a parent, then the first of all. Group 5
  // under 2, followed by group 2 at the top, gives 2.
  const groupId = chosenId ?? (groups.find(({ parent_id }) => !parent_id) ?? groups[0])?.id

  function chooseShop(id: number) {
    target.chooseShop(id)
    // Groups are read per shop, so a group kept from the earlier shop would be sent along with the
    // new one.
    chooseGroup(undefined)
  }
  // The order matters: this chooseShop has to replace the one spread from the target, which knows
  // nothing of groups.
  return { ...target, chooseShop, groups, groupsError, groupId, chooseGroup }
}
export type PromTarget = ReturnType<typeof usePromTarget>
