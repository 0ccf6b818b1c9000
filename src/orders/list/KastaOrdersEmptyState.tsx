import { Package, ShoppingBag, Warehouse } from 'lucide-react'
import { canSeePage } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { useKastaProductCount } from '../orderData'

export default function KastaOrdersEmptyState() {
  const total = useKastaProductCount()
  return (
    <EmptyState
      role="status"
      icon={ShoppingBag}
      title="Замовлень з Kasta поки немає"
      text={`Ця вкладка показує замовлення. Щойно покупець оформить замовлення на Kasta, воно зʼявиться тут (перевіряємо кожні 15 хвилин). ${
        total > 0
          ? `Ваші товари з Kasta (${total} шт.) вже в Kordyx — дивіться їх у «Склад» або «Аналітика товарів».`
          : 'Товари з Kasta дивіться у «Склад» або «Аналітика товарів».'
      }`}
    >
      {canSeePage('stock') && (
        <Button
          icon={Warehouse}
          onClick={() => {
            location.hash = '#stock'
          }}
        >
          Склад
        </Button>
      )}
      {canSeePage('products') && (
        <Button
          icon={Package}
          onClick={() => {
            location.hash = '#products/kasta'
          }}
        >
          Товари Kasta
        </Button>
      )}
    </EmptyState>
  )
}
