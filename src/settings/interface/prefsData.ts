import { at } from '@/core/api/contract'
import { unlessStored } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { having } from '@/core/merged'
import type { UiPrefs } from '@/core/session'

const PREFS = '/api/me/ui-prefs'

/** The same answer that the money formats follow. */
export const useUiPrefs = () => useRead(PREFS, { revalidateOnFocus: false })

export async function savePrefs(chosen: UiPrefs) {
  await sendJson('PUT', PREFS, chosen).catch(unlessStored(PREFS, having(chosen)))
  await setRead(PREFS, (known) => ({ ...known, ...chosen }))
  // Any answer may depend on them: numbers of orders, the first day of the analytics.
  void refreshKeys('/api/')
}

/** The Prom shop's own statuses come with every page of orders. */
export const useCustomStatuses = () =>
  useRead(at('/api/orders', { marketplace: 'prom', page: 1, page_size: 1 }), {
    revalidateOnFocus: false,
  }).data?.custom_statuses ?? []
