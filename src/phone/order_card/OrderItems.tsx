import { asShown } from '@/core/format'
import { isAtSupplier, missingItems, type OrderDetail, type OrderLineRecord, orderFacts } from '@/orders/order'
import { restToPay } from '@/orders/owes'
import { priceChange } from '@/orders/priceChange'
import { articleText, listedQty } from '@/stock/stock'
import { OrderPlaceholderIcon } from '../controls'
import { mobileFormatMoney, mobileFormatQty, mobileFormatRate } from '../format'
import { Fact, Picture, tap } from '../screen_kit/pieces'

interface Props {
  order: OrderDetail
  onOpenSku?: (sku: string) => void
}

export function OrderItems({ order, onOpenSku }: Props) {
  const { items, delivery_cost, amount_total } = order
  if (!items?.length) return null
  const goods = items.reduce((sum, { total }) => sum + (total ?? 0), 0)
  const hasDelivery = (delivery_cost ?? 0) > 0
  // As the sums are shown, so that they add up.
  const change = amount_total > 0 ? priceChange(asShown(goods), asShown(amount_total), delivery_cost) : null
  const rest = restToPay(order)
  const missing = missingItems(order)
  return (
    <section className="ph-stack">
      <h3 className="ph-label">Товари в замовленні ({items.length})</h3>
      {items.map((item) => (
        <Item
          key={item.id}
          item={item}
          isMissing={missing.includes(item)}
          onOpen={item.sku && onOpenSku ? tap(() => onOpenSku(item.sku)) : undefined}
        />
      ))}
      <div className="pw-facts">
        <Fact label="Товари">{hasDelivery && Math.abs(goods - amount_total) > 0.5 && mobileFormatMoney(goods)}</Fact>
        <Fact label={change?.label}>{change && mobileFormatMoney(change.sum)}</Fact>
        <Fact label="Доставка">{hasDelivery && change?.label !== 'Доставка' && mobileFormatMoney(delivery_cost)}</Fact>
        <Fact label={<b>{orderFacts(order).isUnsold ? 'Разом' : 'Всього до сплати'}</b>}>
          {mobileFormatMoney(amount_total)}
        </Fact>
        <Fact label="Лишилося сплатити">{rest > 0 && mobileFormatMoney(rest)}</Fact>
      </div>
    </section>
  )
}

const Item = ({ item, isMissing, onOpen }: { item: OrderLineRecord; isMissing: boolean; onOpen?: () => void }) => (
  <button type="button" className="ph-row pw-item pw-wrapping" disabled={!onOpen} onClick={onOpen}>
    <Picture src={item.image_url} size={48}>
      <OrderPlaceholderIcon />
    </Picture>
    <span className="pw-caption">
      <b>{item.name}</b>
      {item.sku && (
        <>
          <small data-ink={onOpen && 'accent'}>
            {articleText(item.sku)}
            {onOpen && ' ›'}
          </small>
          <InStock item={item} isMissing={isMissing} />
        </>
      )}
    </span>
    <span className="pw-figure">
      <b className="pw-sum">{mobileFormatMoney(item.total)}</b>
      <small>
        {item.quantity} × {mobileFormatRate(item.price)}
      </small>
    </span>
  </button>
)

function InStock({ item, isMissing }: { item: OrderLineRecord; isMissing: boolean }) {
  const { stock_qty, own_qty: qty = stock_qty } = item
  if (stock_qty == null || qty == null) return <small>Немає на складі Kordyx</small>
  if (isMissing && isAtSupplier(item)) return <small data-ink="amber">Чекає постачання</small>
  if (isMissing) return <small data-ink="red">Немає на складі</small>
  return (
    <small data-ink={stock_qty <= 0 && item.is_missing !== false ? 'red' : stock_qty <= 2 ? 'amber' : 'green'}>
      На складі: {mobileFormatQty(Math.max(0, qty))} шт
      {isAtSupplier(item) && `, у постачальника ${mobileFormatQty(listedQty(stock_qty, qty))}`}
    </small>
  )
}
