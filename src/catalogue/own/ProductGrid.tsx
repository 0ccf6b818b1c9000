import { Package } from 'lucide-react'
import { bothEnds } from '@/core/bothEnds'
import { formatUah } from '@/core/format'
import { safePictureSrc } from '@/core/safeLink'
import { Pill } from '@/ui_kit/Pill'
import { type ManualProductRecord, productName } from '../manualProduct'

/** What two lines of a card hold. */
const LONGEST_NAME = 44

interface Props {
  products: readonly ManualProductRecord[]
  onOpen: (product: ManualProductRecord) => void
}

export const ProductGrid = ({ products, onOpen }: Props) => (
  <ul className="own-grid" aria-label="Товари">
    {products.map((product) => {
      const picture = safePictureSrc(product.image_url)
      return (
        <li key={product.id}>
          <button type="button" className="kx-card own-card" onClick={() => onOpen(product)}>
            <span className="own-card-picture">
              {picture ? <img src={picture} alt="" loading="lazy" /> : <Package size={40} strokeWidth={1.2} />}
            </span>
            <span className="kx-two-lines own-card-name" title={productName(product)}>
              {bothEnds(productName(product), LONGEST_NAME)}
            </span>
            <span className="own-card-figures">
              <b>{product.price === null ? '—' : formatUah(product.price, { digits: 'exact' })}</b>
              <Pill tone={product.qty > 0 ? 'positive' : 'negative'}>{product.qty} шт</Pill>
            </span>
          </button>
        </li>
      )
    })}
  </ul>
)
