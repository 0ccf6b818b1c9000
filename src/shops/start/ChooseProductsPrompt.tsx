/*
 * Invites the seller to pick which of the pulled products to keep stock of, and opens the
 * selection window for that. The box appears only when there is a shop and the number of its
 * pulled products is not zero.
 */
import { ListChecks } from 'lucide-react'
import { useState } from 'react'
import { ProductSelectionModalHost } from '@/catalogue/ProductSelectionModalHost'
import { formatNumber } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { tapFeedback } from '@/core/sound'
import { Button } from '@/ui_kit/Button'
import { usePulledProducts } from './startData'
import './setup.css'

/** Which of the products that have come the seller wants to keep stock of. */
export function ChooseProductsPrompt({ shop }: { shop: ShopRecord | null }) {
  const [isOpen, setOpen] = useState(false)
  // Without a shop this is undefined, which the next line treats like false.
  const hasMarket = shop?.has_prom || shop?.has_rozetka || shop?.has_kasta
  // The hook has to run on every render, so a shop without one of these markets is passed as null
  // and the early return comes only after it.
  const total = usePulledProducts(hasMarket ? shop.id : null)
  if (!shop || total === 0) return null
  return (
    <section className="setup-box setup-choice" aria-label="Оберіть товари">
      <div>
        <h3>Оберіть товари</h3>
        <p>
          Підтягнуто {formatNumber(total, 0)} товарів. Відмітьте, які Kordyx має вести (залишок, склад, аналітика).
          Зняті галочки — Kordyx їх не чіпає: не списує й не синхронізує залишок.
        </p>
      </div>
      <Button
        size="lg"
        onClick={() => {
          tapFeedback()
          setOpen(true)
        }}
      >
        <ListChecks size={16} strokeWidth={1.9} />
        Оберіть товари
      </Button>
      <ProductSelectionModalHost open={isOpen} shopId={shop.id} onClose={() => setOpen(false)} />
    </section>
  )
}
