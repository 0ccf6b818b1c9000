import { at } from '@/core/api/contract'
import { refreshKeys, setRead, shopKey, useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { refreshShops } from '@/shops/shopsData'
import type { NpSenderSettings } from '../npSender'
import { npSettingsAddress } from '../waybillData'
import '../waybillsContract'

const SETTINGS = '/api/np/settings'

/** Without a shop, those of the shop that is chosen in the workspace. */
export const useStoredSettings = (shopId: number | undefined) =>
  useRead(SETTINGS, { shopId, mayBeNull: true, revalidateOnFocus: false, revalidateOnReconnect: false })
export const readSettings = (shopId: number | undefined) =>
  readOnce(SETTINGS, { headers: ofShop(shopId), mayBeNull: true })
export async function saveSettings(shopId: number | undefined, settings: NpSenderSettings) {
  await sendJson('POST', SETTINGS, settings, { headers: ofShop(shopId) })
  await setRead(shopKey(SETTINGS, shopId), settings)
  if (shopId) await setRead(npSettingsAddress(shopId), settings)
  // The shop's own record says whether it has a sender, and second cabinets use it too.
  void refreshKeys(`${SETTINGS}?`)
  void refreshShops()
}

/** Whom the shop's Nova Poshta cabinet can send for. */
export const useCabinetSenders = (shopId: number | undefined) => useRead('/api/np/senders', { shopId })
export const useSenderContacts = (senderRef: string | null | undefined, shopId: number | undefined) =>
  useRead(senderRef ? at('/api/np/sender/:ref/contacts', { ref: senderRef }) : null, {
    shopId,
  })
export const testConnection = (shopId: number | undefined) => readOnce('/api/np/test', { headers: ofShop(shopId) })
