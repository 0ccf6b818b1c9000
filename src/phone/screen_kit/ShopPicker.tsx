/*
 * Settles which shop a new thing belongs to and lets the user change it. The hook's result is
 * meant to be spread into the picker, while its caller reads shopId for the request.
 */
import { useState } from 'react'
import { startingShop, useShops } from '@/core/shop'
import { usePhone } from '../main/phoneContext'

/** Whose something is that is being made. `toldId`: where something else tells it; 0 leaves it to the server. */
export function useMakingShop(toldId?: number) {
  const { shops = [] } = useShops()
  const shownId = usePhone().entry.id
  const [chosenId, choose] = useState<number>()
  // The user's own choice wins, then the told id. Since ?? passes 0 on, a toldId of 0 stays 0 and
  // shows the automatic option until a shop is chosen.
  const shopId = chosenId ?? toldId ?? startingShop(shops, shownId ?? 0)?.id ?? shownId
  return { shopId, shops, choose }
}

export const ShopPicker = ({ shopId, shops, choose }: ReturnType<typeof useMakingShop>) =>
  shops.length > 1 && (
    <label className="pw-field">
      <span>ФОП</span>
      <select className="ph-input" value={shopId} onChange={({ target }) => choose(Number(target.value))}>
        {shopId === 0 && <option value={0}>Автоматично</option>}
        {shops.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
    </label>
  )
