/*
 * Shows one item of the catalogue with two ways to order it: its own form, or the shared cart. The
 * form is mounted at the first opening and from then on merely hidden, be it by folding or by a
 * search. The cart belongs to the parent, which passes in the count and takes additions through
 * `onAdd`.
 */
import { memo, useState } from 'react'
import { Thumb } from '@/ui_kit/Thumb'
import type { DropCatalogItem } from '../dropper'
import { ItemOrderForm } from './ItemOrderForm'
import { Money, type OnPage } from './pieces'

interface Props extends OnPage {
  item: DropCatalogItem
  /**
   * Pieces of this item in the cart. At the stock's number the cart button is disabled, which also
   * covers an item with a stock of 0.
   */
  inCart: number
  /** By a search. Its order form stays: what is typed there, or on its way, is not lost. */
  isHidden: boolean
  onAdd: (item: DropCatalogItem) => void
}

/**
 * `memo` compares the props by identity, so `onAdd` has to be a stable function for an unchanged
 * card to be skipped.
 */
export const DropItemCard = memo(({ item, inCart, isHidden, onAdd, ...onPage }: Props) => {
  // A form that is folded away keeps what is typed in it.
  const [form, setForm] = useState<'unused' | 'open' | 'folded'>('unused')
  // Governs the order button, not the form: a form that is already open stays when the stock falls
  // to 0.
  const isInStock = item.qty > 0
  return (
    <article className="dp-card dp-item" aria-label={item.name} hidden={isHidden}>
      <header>
        <Thumb url={item.image_url} size={48} />
        <div className="dp-item-facts">
          <h3>{item.name}</h3>
          <p>
            <span className="dp-mono dp-muted">{item.sku}</span>
            <span className={`dp-pill ${isInStock ? 'dp-pill-ok' : 'dp-pill-danger'}`}>
              {isInStock ? `залишок ${item.qty}` : 'немає в наявності'}
            </span>
          </p>
          {item.price !== null && (
            <p>
              Ваша ціна: <Money sum={item.price} />
            </p>
          )}
        </div>
        <div className="dp-item-actions">
          <button
            type="button"
            className="dp-btn"
            aria-expanded={form === 'open'}
            disabled={!isInStock}
            onClick={() => setForm(form === 'open' ? 'folded' : 'open')}
          >
            Замовити
          </button>
          <button
            type="button"
            className="dp-btn"
            data-small
            data-chosen={inCart > 0 || undefined}
            title="Додати в одне замовлення з іншими товарами"
            disabled={inCart >= item.qty}
            onClick={() => onAdd(item)}
          >
            {inCart > 0 ? `У кошику: ${inCart}` : '+ У кошик'}
          </button>
        </div>
      </header>
      {form !== 'unused' && (
        <div className="dp-item-form" hidden={form === 'folded'}>
          <ItemOrderForm {...onPage} item={item} />
        </div>
      )}
    </article>
  )
})
