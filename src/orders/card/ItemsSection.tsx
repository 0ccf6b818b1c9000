import { useState } from 'react'
import { asShown, decimalComma, formatOwnSum, formatUah } from '@/core/format'
import { handOff } from '@/core/handoff'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo, canSeePage, NO_RIGHT_TEXT } from '@/core/rights'
import { listedQty, shownSku } from '@/stock/stock'
import { Button } from '@/ui_kit/Button'
import { Thumb } from '@/ui_kit/Thumb'
import { openAddress } from '@/ui_kit/useModalHistory'
import { isAtSupplier, missingItems, type OrderLineRecord } from '../order'
import { priceChange } from '../priceChange'
import { type Card, itemsSummary } from './cardFacts'
import { OrderCardSection, type SectionFrame } from './OrderCardSection'
import { PackedButton } from './PackedButton'
import { QuantityField } from './QuantityField'
import { quantityNote } from './quantities'
import { useQuantityEdit } from './useQuantityEdit'
import './ItemsSection.css'

const linkDialog = loadable(() => import('./LinkItemToSkuDialog'))

export function ItemsSection({ card: { order }, frame }: { card: Card; frame: SectionFrame }) {
  const { items, marketplace, amount_total, delivery_cost } = order
  const { typed, change, isSaving, begin, end, save } = useQuantityEdit(order)
  const [hasNote, setNote] = useState(false)
  const [linked, setLinked] = useState<{ item: OrderLineRecord; open: boolean }>()
  const goods = items.reduce((sum, { total }) => sum + total, 0)
  // What was agreed on beside the prices is in no line.
  const agreed = amount_total > 0 ? priceChange(asShown(goods), asShown(amount_total), delivery_cost) : null
  const missing = missingItems(order)
  /** It moves goods of the stock, and the marketplace's card with them. */
  const mayLink = canDo('stock_edit')
  const mayAsk = canDo('order_status') && ['rozetka', 'prom', 'kasta'].includes(marketplace) && !typed
  return (
    <OrderCardSection
      {...frame}
      title={`Товари · ${items.length}`}
      summary={itemsSummary(order)}
      right={
        <>
          {mayAsk && (
            <button type="button" className="ocard-link" onClick={() => setNote(!begin() && !hasNote)}>
              Змінити кількість
            </button>
          )}
          <PackedButton order={order} />
        </>
      }
    >
      {hasNote && <p className="ocard-note">{quantityNote(marketplace)}</p>}
      <ul className="oitems">
        {items.map((item) => {
          const line = item.purchase_id
          return (
            <li key={item.id}>
              <Thumb url={item.image_url} size={48} />
              <div className="oitems-text">
                <span>{item.name}</span>
                <ItemFacts item={item} isMissing={missing.includes(item)} />
                {item.parts.length > 0 && (
                  <small>
                    У наборі: {item.parts.map(({ name, quantity }) => `${name} ×${decimalComma(quantity)}`).join(', ')}
                  </small>
                )}
                {(item.unlinked || item.linkable) && (
                  <button
                    type="button"
                    className="ocard-link"
                    disabled={!mayLink}
                    title={
                      mayLink ? 'Вибрати той самий товар зі складу — артикул на Епіцентрі не зміниться' : NO_RIGHT_TEXT
                    }
                    onClick={() => setLinked({ item, open: true })}
                  >
                    {item.unlinked ? 'Привʼязати' : 'Привʼязати до іншого товару'}
                  </button>
                )}
              </div>
              {typed && line ? (
                <QuantityField
                  value={typed[line] ?? 1}
                  isBusy={isSaving}
                  onChange={(quantity) => change(line, quantity)}
                />
              ) : (
                <div className="oitems-sum">
                  <span title={`Кількість: ${item.quantity}`} data-many={item.quantity > 1 || undefined}>
                    ×{item.quantity}
                  </span>
                  <b>{formatOwnSum(item.total)}</b>
                </div>
              )}
            </li>
          )
        })}
      </ul>
      {typed && (
        <div className="oitems-save">
          <span>Зміниться в замовленні на Розетці</span>
          <Button kind="ghost" disabled={isSaving} onClick={end}>
            Скасувати
          </Button>
          <Button kind="primary" isBusy={isSaving} busyLabel="Зберігаю…" onClick={save}>
            Зберегти
          </Button>
        </div>
      )}
      {(items.length > 1 || agreed) && (
        <div className="oitems-total">
          <span>{agreed?.total ?? 'Разом'}</span>
          <b>{formatUah(amount_total, { unit: 'грн' })}</b>
        </div>
      )}
      {linked && (
        <LazyDialog
          part={linkDialog}
          open={linked.open}
          orderPk={order.id}
          item={linked.item}
          onClose={() => setLinked({ ...linked, open: false })}
        />
      )}
    </OrderCardSection>
  )
}

function ItemFacts({ item, isMissing }: { item: OrderLineRecord; isMissing: boolean }) {
  const { price, sku, stock_qty, own_qty = stock_qty, unlinked } = item
  return (
    <small>
      {formatUah(price, { unit: 'грн', digits: 'rate' })}/шт
      {sku && (
        <>
          {' · '}
          {canSeePage('stock') ? (
            <button
              type="button"
              title="Перейти до товару на складі"
              onClick={() => handOff('stock-search', { q: sku }, () => openAddress('#stock'))}
            >
              {shownSku(sku)}
            </button>
          ) : (
            shownSku(sku)
          )}
          {typeof stock_qty === 'number' && (
            <>
              {' · '}
              <span data-none={isMissing || undefined}>
                {/* Below 0 are those that others wait for. */}
                на складі {isMissing ? own_qty : Math.max(0, own_qty ?? 0)}
                {isAtSupplier(item) && `, у постачальника ${listedQty(stock_qty, own_qty)}`}
              </span>
            </>
          )}
          {unlinked && <b> · не привʼязано</b>}
        </>
      )}
    </small>
  )
}
