import { getActiveShopId } from '@/core/api/browserSession'
import { fetchJsonOrNull } from '@/core/api/requests'
import { sendEvent } from '@/core/events'
import { shopWithoutFees } from './money/fees'

let isNewShopAsked = false

/** The settings, at the shops, with the editor open on a new one. */
export function openShopSettings() {
  isNewShopAsked = true
  sendEvent('open-settings', { section: 'shops' })
}
/** Asked once: the next list of shops opens the editor, later ones don't. */
export function takeNewShopAsked(): boolean {
  const isAsked = isNewShopAsked
  isNewShopAsked = false
  return isAsked
}

export async function openFeeSettings() {
  const chosen = Number.parseInt(getActiveShopId(), 10)
  const shopId = Number.isNaN(chosen) ? shopWithoutFees((await fetchJsonOrNull('/api/shops'))?.shops ?? [])?.id : chosen
  sendEvent('open-shops', shopId === undefined ? undefined : { shopId, focus: 'fees' })
}
