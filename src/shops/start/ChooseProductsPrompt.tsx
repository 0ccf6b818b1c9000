import { ListChecks } from 'lucide-react'
import { Suspense, useState } from 'react'
import { formatNumber } from '@/core/format'
import { loadable } from '@/core/loadable'
import type { ShopRecord } from '@/core/shop'
import { tapFeedback } from '@/core/sound'
import { PRODUCT_SELECTION } from '../productSelection'
import { usePulledProducts } from './startData'
import './setup.css'

const ProductSelection = PRODUCT_SELECTION.load && loadable(PRODUCT_SELECTION.load)

/** Which of the products that have come the seller wants to keep stock of. */
export function ChooseProductsPrompt({ shop }: { shop: ShopRecord | null }) {
  const [isOpen, setOpen] = useState(false)
  const hasMarket = shop?.has_prom || shop?.has_rozetka || shop?.has_kasta
  const total = usePulledProducts(ProductSelection && hasMarket ? shop.id : null)
  if (!shop || !ProductSelection || total === 0) return null
  return (
    <section className="setup-box setup-choice" aria-label="Оберіть товари">
      <div>
        <h3>Оберіть товари</h3>
        <p>
          Підтягнуто {formatNumber(total, 0)} товарів. Відмітьте, які Kordyx має вести (залишок, склад, аналітика).
          Зняті галочки — Kordyx їх не чіпає: не списує й не синхронізує залишок.
        </p>
      </div>
      <button
        type="button"
        className="lg-btn"
        onClick={() => {
          tapFeedback()
          setOpen(true)
        }}
      >
        <ListChecks size={16} strokeWidth={1.9} />
        Оберіть товари
      </button>
      {isOpen && (
        <Suspense>
          <ProductSelection open initialShopId={shop.id} onClose={() => setOpen(false)} />
        </Suspense>
      )}
    </section>
  )
}
