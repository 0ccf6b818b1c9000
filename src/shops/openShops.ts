import { getActiveShopId } from '@/core/api/browserSession'
import { fetchJsonOrNull } from '@/core/api/requests'
import { type KordyxEvents, sendEvent } from '@/core/events'
import { leaveFor } from '@/core/handoff'
import { shopWithoutFees } from './money/fees'

/** What the editor opens on: null is a new shop. */
type EditedShop = KordyxEvents['open-shops'] | null
let asked: EditedShop

function openSettingsAt(shop: EditedShop) {
  asked = shop
  leaveFor(() => sendEvent('open-settings', { section: 'shops' }), forgetAskedShop)
}
/** The settings, at the shops, with the editor open on this one, else on a new one. */
export const openShopSettings = (shopId?: number) => openSettingsAt(shopId ? { shopId } : null)
/** The same, open on what a buyer needs to pay the shop. */
export const openRequisites = (shopId: number | null | undefined) =>
  openSettingsAt({ shopId: shopId ?? undefined, focus: 'requisites' })
/** The next list of shops opens the editor and then forgets it: later ones don't. */
export const askedShop = () => asked
export function forgetAskedShop() {
  asked = undefined
}

export async function openFeeSettings() {
  const chosen = Number.parseInt(getActiveShopId(), 10)
  const shopId = Number.isNaN(chosen) ? shopWithoutFees((await fetchJsonOrNull('/api/shops'))?.shops ?? [])?.id : chosen
  sendEvent('open-shops', shopId === undefined ? undefined : { shopId, focus: 'fees', isErrand: true })
}
