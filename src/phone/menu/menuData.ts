import { type RoutineKey, routineRequest, SHOP_AUTOMATION_MAP } from '@/automations/shopRoutines'
import { setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ShopRecord } from '@/core/shop'

/** The switch moves at once, and goes back when the server refuses. */
export async function switchRoutine(shopId: number, key: RoutineKey, isOn: boolean) {
  const show = (value: boolean) =>
    setRead('/api/shops', (known) => {
      const change = (shop: ShopRecord) =>
        shop.id === shopId ? { ...shop, [SHOP_AUTOMATION_MAP[key].flag]: value } : shop
      return known && { ...known, shops: known.shops.map(change) }
    })
  const { address, body } = routineRequest(key, shopId, isOn)
  await show(isOn)
  try {
    await sendJson('PATCH', address, body)
  } catch (problem) {
    await show(!isOn)
    throw problem
  }
}

interface UserRow {
  id: number
  email: string
  shops_count?: number
}

export function useAllUsers() {
  const { data, error, mutate } = useRead<UserRow[] | { users?: UserRow[]; items?: UserRow[] }>('/api/admin/users')
  const users = Array.isArray(data) ? data : data && (data.users ?? data.items ?? [])
  return { users, error, reload: mutate }
}
