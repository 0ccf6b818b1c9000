import { Check, LoaderCircle, ShoppingCart } from 'lucide-react'
import { memo, useState } from 'react'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { PiecesInput } from '@/ui_kit/PiecesInput'
import type { StorefrontItem } from '../storefront'
import { ProductGallery } from './ProductGallery'

const ADDING_MS = 400
const ADDED_MS = 1400

/** A size is named by its article; null stands for a product without sizes. */
interface Props {
  product: StorefrontItem
  cartQty: (sku: string | null) => number
  onQty: (sku: string | null, qty: number) => void
}

/** Of thousands of goods, a press in the cart draws only those anew whose pieces it changes. */
export const StorefrontProductCard = memo(
  ProductCard,
  (before, { product, cartQty }) =>
    before.product === product &&
    [null, ...product.variations.map(({ sku }) => sku)].every((sku) => before.cartQty(sku) === cartQty(sku)),
)

function ProductCard({ product, cartQty, onQty }: Props) {
  const sizes = product.variations
  const [chosenSku, setChosenSku] = useState(() => (sizes.find(({ qty }) => qty > 0) ?? sizes[0])?.sku ?? null)
  const [phase, setPhase] = useState<'rest' | 'adding' | 'added'>('rest')

  const name = product.name_uk || product.name_ru || product.name || ''
  const hasSizes = sizes.length > 0
  const size = sizes.find(({ sku }) => sku === chosenSku)
  const sku = hasSizes ? chosenSku : null
  const available = hasSizes ? (size?.qty ?? 0) : product.qty
  const isSoldOut = hasSizes ? !sizes.some(({ qty }) => qty > 0) : product.qty <= 0
  const price = size?.price ?? product.price
  const inCart = cartQty(sku)

  function handleAdd() {
    setPhase('adding')
    setTimeout(() => {
      onQty(sku, 1)
      setPhase('added')
    }, ADDING_MS)
    setTimeout(() => setPhase('rest'), ADDING_MS + ADDED_MS)
  }

  return (
    <article className="sf-card" aria-label={name} data-sold-out={isSoldOut || undefined}>
      <ProductGallery product={product} isSoldOut={isSoldOut} />
      <div className="sf-card-body">
        <h2 title={name}>{name}</h2>
        {typeof price === 'number' && <p className="sf-price">{formatUah(price, { digits: 'rate' })}</p>}
        {hasSizes && (
          <fieldset className="sf-sizes">
            <legend>РОЗМІР</legend>
            {sizes.map((one) => (
              <button
                key={one.sku}
                type="button"
                aria-pressed={one === size}
                disabled={one.qty <= 0}
                onClick={() => setChosenSku(one.sku)}
              >
                {one.size}
              </button>
            ))}
          </fieldset>
        )}
        {available <= 0 && (
          <Button size="lg" className="sf-action" disabled>
            Немає в наявності
          </Button>
        )}
        {available > 0 && inCart === 0 && (
          <Button
            size="lg"
            kind="primary"
            className="sf-action"
            data-phase={phase}
            disabled={phase !== 'rest'}
            onClick={handleAdd}
          >
            {ADD_LABELS[phase]}
          </Button>
        )}
        {available > 0 && inCart > 0 && (
          <div className="sf-action sf-stepper">
            <button type="button" aria-label="Менше" onClick={() => onQty(sku, inCart - 1)}>
              −
            </button>
            <PiecesInput value={inCart} onChange={(pieces) => pieces > 0 && onQty(sku, Math.min(pieces, available))} />
            <button type="button" aria-label="Більше" onClick={() => onQty(sku, Math.min(inCart + 1, available))}>
              +
            </button>
          </div>
        )}
      </div>
    </article>
  )
}

const ADD_LABELS = {
  rest: (
    <>
      <ShoppingCart size={16} /> Додати в кошик
    </>
  ),
  adding: (
    <>
      <LoaderCircle size={16} className="kx-spin" /> Додаємо…
    </>
  ),
  added: (
    <>
      <Check size={16} /> Додано
    </>
  ),
}
