import { useState } from 'react'
import { useShops } from '@/core/shop'
import BankIncomingDialog from './BankIncomingDialog'
import { ShopPickerSheet } from './bank/ShopPickerSheet'

/** Matches what came to Monobank with the orders: first whose account, then the account. */
export default function MonoReconcile({ onClose }: { onClose: () => void }) {
  const [shopId, setShopId] = useState<number | null>(null)
  const shops = useShops().shops?.filter((shop) => shop.has_mono) ?? []
  if (shopId !== null) return <BankIncomingDialog shopId={shopId} onClose={onClose} />
  return (
    <ShopPickerSheet
      title="Звірка Mono — вибери ФОП"
      monoBadges
      shops={shops}
      onPick={(shop) => setShopId(shop.id)}
      onClose={onClose}
    />
  )
}
