import { maySeeCosts } from '@/core/access'
import type { IncomingGoodsRecord, PurchaseCurrency } from '@/stock/stock'
import { skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { currencyField, MOST_PIECES, movedAnswer, piecesField, skuField } from './asked'
import { articleNow } from './cardFacts'
import { type Purchase, receiveBatch } from './purchases'
import { purchaseCost } from './rates'
import { ensureRow, rowNow, rowOf, type StockFacts } from './stockFacts'

/** A purchase on its way. It leaves the list once all of it has arrived. */
interface IncomingFacts {
  id: number
  sku: string
  name: string | null
  qty_ordered: number
  qty_received: number
  /** In `currency`; 0 = no price. */
  unit_cost: number
  currency: PurchaseCurrency
  supplier_name: string | null
  ordered_at: string
}
declare module '../core/facts' {
  interface Facts {
    incoming: IncomingFacts
  }
}

const askedIncoming = (store: Store, id: string | undefined) =>
  store.incoming.get(Number(id)) ?? refuse(404, 'Цього товару вже немає в дорозі')

function keep(store: Store, incoming: IncomingFacts) {
  if (incoming.qty_received < incoming.qty_ordered) store.incoming.put(incoming)
  else store.incoming.remove(incoming.id)
}

/** They came by these orders, and cost what those say: whoever takes them in may not know that. */
export function asOrdered(store: Store, row: StockFacts, orders: number[], purchases: readonly Purchase[]): Purchase[] {
  const lots = orders
    .flatMap((id) => store.incoming.get(id) ?? [])
    .filter(({ sku }) => rowNow(store, sku)?.id === row.id)
    .map(({ unit_cost, currency, qty_ordered, qty_received }) => ({
      left: qty_ordered - qty_received,
      terms: purchaseCost(unit_cost, currency),
    }))
  return purchases.flatMap((purchase) => {
    const parts: Purchase[] = []
    let { qty: left } = purchase
    for (const lot of lots) {
      const qty = Math.min(left, lot.left)
      if (qty > 0) parts.push({ ...purchase, ...lot.terms, qty })
      lot.left -= qty
      left -= qty
    }
    return left > 0 ? [...parts, { ...purchase, qty: left }] : parts
  })
}

export default [
  route('GET /api/incoming', { right: 'stock' }, ({ store, user }): IncomingGoodsRecord[] =>
    [...store.incoming.all()]
      .sort((a, b) => b.id - a.id)
      .map(({ unit_cost, ...incoming }) => {
        const row = rowNow(store, incoming.sku)
        return {
          ...incoming,
          sku: row?.id ?? incoming.sku,
          name: incoming.name ?? row?.name ?? null,
          image_url: row?.image_url || null,
          ...(maySeeCosts(user) && { unit_cost }),
        }
      }),
  ),
  route(
    'POST /api/incoming',
    {
      right: 'stock_edit',
      body: {
        sku: skuField,
        name: field.text(300).default(''),
        qty: piecesField,
        unit_cost: field.amount().default(0),
        currency: currencyField,
        supplier_name: field.text().default(''),
      },
    },
    ({ store, at, body: { sku, name, qty, unit_cost, currency, supplier_name } }) => {
      store.incoming.put({
        id: store.incoming.nextId(),
        sku: rowOf(store, sku)?.id ?? sku,
        name: name || null,
        qty_ordered: qty,
        qty_received: 0,
        unit_cost,
        currency,
        supplier_name: supplier_name || null,
        ordered_at: at,
      })
    },
  ),
  route(
    'POST /api/incoming/:id/receive',
    { right: 'stock_edit', body: { qty: piecesField } },
    ({ store, at, params, body: { qty } }) => {
      const incoming = askedIncoming(store, params.id)
      const { sku, name, unit_cost, currency, supplier_name, qty_ordered, qty_received } = incoming
      if (qty > qty_ordered - qty_received) refuse(409, `У дорозі лише ${qty_ordered - qty_received} шт`)
      keep(store, { ...incoming, qty_received: qty_received + qty })
      const row = ensureRow(store, articleNow(store, sku), { name: name ?? sku })
      const purchase = { qty, ...purchaseCost(unit_cost, currency), notes: supplier_name }
      logAction(store, 'stock', `${skuOrName(row.id, row)}: оприбутковано з дороги ${qty} шт`, at)
      const why = { at, source: 'incoming_receive', note: supplier_name ?? '' } as const
      return movedAnswer(store, receiveBatch(store, row.id, purchase, why))
    },
  ),
  route(
    'PATCH /api/incoming/:id',
    { right: 'stock_edit', body: { qty_ordered: field.whole(-MOST_PIECES, MOST_PIECES) } },
    ({ store, params, body: { qty_ordered } }) => {
      const incoming = askedIncoming(store, params.id)
      if (qty_ordered < 1) refuse(400, 'У дорозі має бути хоча б 1 шт. Щоб прибрати товар, натисніть кошик')
      if (qty_ordered < incoming.qty_received) refuse(400, `Уже оприбутковано ${incoming.qty_received} шт`)
      keep(store, { ...incoming, qty_ordered })
    },
  ),
  route('DELETE /api/incoming/:id', { right: 'stock_edit' }, ({ store, params }) => {
    store.incoming.remove(askedIncoming(store, params.id).id)
  }),
]
