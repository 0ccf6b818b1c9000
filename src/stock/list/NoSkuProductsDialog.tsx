import { TriangleAlert } from 'lucide-react'
import { safeHref } from '@/core/safeLink'
import { Dialog } from '@/ui_kit/Dialog'
import { Thumb } from '@/ui_kit/Thumb'
import { LineText, MarketplaceName, ScrollList } from '../pieces'
import type { NoSkuItem } from '../stock'

export default function NoSkuProductsDialog({ items, onClose }: { items: NoSkuItem[]; onClose: () => void }) {
  return (
    <Dialog
      icon={TriangleAlert}
      title="Товари без артикулу"
      subtitle="Признач їм артикул у кабінеті маркетплейсу — тоді склад стане спільним і оверселлу не буде"
      maxWidth={640}
      onClose={onClose}
    >
      <div className="lg-body stk-body">
        <ScrollList label="Товари без артикулу">
          {items.map(({ id, marketplace, shop_name, name, image, qty, url }) => (
            <li key={`${marketplace} ${shop_name} ${id}`} className="stk-line">
              <Thumb url={image} size={34} />
              <LineText name={name}>
                <MarketplaceName marketplace={marketplace} />
                {shop_name && ` · ${shop_name}`}
              </LineText>
              <span className="stk-figure">
                <b>{qty} шт</b>
                {safeHref(url) && (
                  <a className="kx-op-link" href={safeHref(url)} target="_blank" rel="noopener noreferrer">
                    відкрити →
                  </a>
                )}
              </span>
            </li>
          ))}
        </ScrollList>
      </div>
    </Dialog>
  )
}
