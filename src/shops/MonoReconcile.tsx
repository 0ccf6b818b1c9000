import { useState } from 'react'
import { useShops } from '@/core/shop'
import BankIncomingDialog from './BankIncomingDialog'
import { ShopPickerSheet } from './bank/ShopPickerSheet'

/** Matches what came to Monobank with the orders: first whose account, then the account. */
export default function MonoReconcile({ onClose }: { onClose: () => void }) {
  const [chosenId, setChosenId] = useState<number>()
  const shops = useShops().shops?.filter((shop) => shop.has_mono) ?? []
  // Most sellers have one account, and open it every day.
  const shopId = chosenId ?? (shops.length === 1 ? shops[0]?.id : undefined)
  if (shopId !== undefined) return <BankIncomingDialog shopId={shopId} onClose={onClose} />
  return (
    <ShopPickerSheet
      title="Звірка Mono — вибери ФОП"
      monoBadges
      shops={shops}
      onPick={(shop) => setChosenId(shop.id)}
      onClose={onClose}
    />
  )
}
