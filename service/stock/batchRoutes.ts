import { maySeeCosts } from '@/core/access'
import type { BatchRecord, ExpirySettings, StockWriteResult } from '@/stock/stock'
import { skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { addDays } from '../core/days'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { askedGoods, askedRow, currencyField, MOST_PIECES, movedAnswer, piecesField, skuField } from './asked'
import { neverHeld } from './batchFacts'
import { withListed } from './cardFacts'
import { asOrdered } from './incomingRoutes'
import { type Purchase, receiveBatch, removeBatch, spreadOverBatches, takeParts } from './purchases'
import { purchaseCost } from './rates'
import { moveStock, refuseKitQty, rowOf, type StockFacts } from './stockFacts'
import { isToSupplier, noteReturn, partsToReturn } from './supplierFacts'

const rateField = field.number(0.01, 10_000).nullish()
const daysField = field.whole(1, 36_500).nullish()
const expiryRow = {
  qty: piecesField,
  expires_at: field.maybe(field.day()),
  manufactured_at: field.maybe(field.day()),
  lot_code: field.maybe(field.text(60)),
}

function askedBatch(store: Store, id: string | undefined) {
  for (const row of store.stock.all()) {
    const batch = row.batches.find((one) => one.id === Number(id))
    if (batch) return { row, batch }
  }
  return refuse(404, 'Партію не знайдено')
}

function expiryDay({ expires_at, manufactured_at }: Input<typeof expiryRow>, { shelf_life_days }: StockFacts) {
  if (expires_at) return expires_at
  if (!manufactured_at) return refuse(400, 'Вкажіть, до якої дати придатний товар')
  return shelf_life_days ? addDays(manufactured_at, shelf_life_days) : refuse(400, 'Вкажіть типовий термін придатності')
}

function receive(store: Store, row: StockFacts, bought: Purchase[], at: string) {
  if (row.track_expiry && bought.some(({ expires_at }) => !expires_at))
    refuse(400, 'Вкажіть, до якої дати придатний товар')
  const moved = receiveBatch(store, row.id, bought, { at, source: 'manual_topup', note: 'Нова партія' })
  logAction(
    store,
    'stock',
    `${skuOrName(row.id, row)}: нова партія, ${bought.reduce((sum, { qty }) => sum + qty, 0)} шт`,
    at,
  )
  return movedAnswer(store, moved)
}

const settingsOf = (row: StockFacts | undefined): ExpirySettings => ({
  track_expiry: row?.track_expiry === true,
  shelf_life_days: row?.shelf_life_days ?? null,
  expiry_alert_days: row?.expiry_alert_days ?? null,
})

export default [
  /** The newest first. */
  route(
    'GET /api/batches',
    { right: ['stock', 'products'], query: { sku: skuField } },
    ({ store, user, query }): BatchRecord[] =>
      (rowOf(store, query.sku)?.batches ?? [])
        .filter((batch) => !neverHeld(batch))
        .sort((a, b) => b.purchased_at.localeCompare(a.purchased_at) || b.id - a.id)
        .map(
          ({ unit_cost, cost_before: _before, receipt_id: _receipt, superseded: _closed, was_there: _, ...batch }) => ({
            ...batch,
            qty_consumed: batch.qty_total - batch.qty_remaining,
            ...(maySeeCosts(user) && { unit_cost }),
          }),
        ),
  ),
  /** The phone's shorter form of a purchase. */
  route(
    'POST /api/batches',
    {
      right: 'stock_edit',
      body: {
        sku: skuField,
        qty: piecesField,
        unit_cost: field.amount().nullish(),
        currency: field.oneOf(['UAH', 'USD', 'EUR', 'PLN', 'CNY']).default('UAH'),
        notes: field.maybe(field.text(500)),
      },
    },
    ({ store, at, body: { sku, qty, unit_cost, currency, notes } }) =>
      receive(store, askedGoods(store, sku), [{ qty, ...purchaseCost(unit_cost, currency), notes: notes ?? null }], at),
  ),
  route(
    'POST /api/master-stock/batch',
    {
      right: 'stock_edit',
      body: {
        sku: skuField,
        qty: field.whole(-MOST_PIECES, MOST_PIECES),
        cost_price: field.amount().nullish(),
        currency: currencyField,
        exchange_rate: rateField,
        note: field.maybe(field.text(500)),
        expiry_rows: field.list(field.object(expiryRow), 50).nullish(),
        incoming: field.list(field.id(), 50).default([]),
      },
    },
    ({ store, at, body }) => {
      const row = askedGoods(store, body.sku)
      if (body.qty === 0) refuse(400, 'Вкажіть кількість')
      if (body.qty < 0) {
        if (-body.qty > (row.qty ?? 0)) refuse(400, `На складі лише ${Math.max(0, row.qty ?? 0)} шт`)
        const note = ['Списання', body.note].filter(Boolean).join(': ')
        logAction(store, 'stock', `${skuOrName(row.id, row)}: списано ${-body.qty} шт`, at)
        const why = { at, source: 'manual_edit', note } as const
        const returned = partsToReturn(row, -body.qty, body.note ?? '')
        for (const part of returned) noteReturn(store, row, part)
        const moved =
          returned.length > 0 ? takeParts(store, row, returned, why) : moveStock(store, row.id, body.qty, why)
        return movedAnswer(store, moved)
      }
      const terms = { ...purchaseCost(body.cost_price, body.currency, body.exchange_rate), notes: body.note ?? null }
      const priced = (bought: Purchase[]) =>
        terms.unit_cost === null ? asOrdered(store, row, body.incoming, bought) : bought
      if (!body.expiry_rows?.length) return receive(store, row, priced([{ ...terms, qty: body.qty }]), at)
      const dated = body.expiry_rows.map((one) => ({
        ...terms,
        qty: one.qty,
        expires_at: expiryDay(one, row),
        lot_code: one.lot_code ?? null,
      }))
      const pieces = dated.reduce((sum, { qty }) => sum + qty, 0)
      if (pieces !== body.qty) refuse(400, `Сума по датах ${pieces} ≠ ${body.qty} шт`)
      return receive(store, row, priced(dated), at)
    },
  ),
  route(
    'POST /api/master-stock/seed-batches',
    {
      right: 'stock_edit',
      body: {
        sku: skuField,
        batches: field.list(
          field.object({
            qty: piecesField,
            unit_cost: field.amount(),
            currency: currencyField,
            exchange_rate: rateField,
          }),
          50,
        ),
      },
    },
    ({ store, at, body }): StockWriteResult => {
      const row = askedRow(store, body.sku)
      refuseKitQty(store, row.id)
      const pieces = body.batches.reduce((sum, { qty }) => sum + qty, 0)
      if (pieces !== row.qty) refuse(409, `Сума по рядках ${pieces} ≠ залишок на складі ${row.qty ?? 0}`)
      const purchases = body.batches.map(({ qty, unit_cost, currency, exchange_rate }) => ({
        qty,
        ...purchaseCost(unit_cost, currency, exchange_rate),
        notes: 'Розподіл залишку',
      }))
      spreadOverBatches(store, row, purchases, at)
      logAction(store, 'stock', `${skuOrName(row.id, row)}: залишок розподілено по партіях`, at)
      return { sku: row.id, delta: 0, new_qty: withListed(row, pieces) }
    },
  ),
  route(
    'POST /api/batches/:id/write-off',
    { right: 'stock_edit', body: { qty: piecesField, note: field.maybe(field.text(300)) } },
    ({ store, at, params, body }) => {
      const { row, batch } = askedBatch(store, params.id)
      refuseKitQty(store, row.id)
      if (body.qty > batch.qty_remaining) refuse(409, `У партії лише ${batch.qty_remaining} шт`)
      const note = [`Списання з партії #${batch.id}`, body.note].filter(Boolean).join(': ')
      logAction(store, 'stock', `${skuOrName(row.id, row)}: списано ${body.qty} шт з партії #${batch.id}`, at)
      const part = { batch: batch.id, qty: body.qty }
      if (isToSupplier(body.note)) noteReturn(store, row, part)
      return movedAnswer(store, takeParts(store, row, [part], { at, source: 'manual_edit', note }))
    },
  ),
  route('DELETE /api/batches/:id', { right: 'stock_edit' }, ({ store, at, params }) => {
    const { row, batch } = askedBatch(store, params.id)
    refuseKitQty(store, row.id)
    if (batch.qty_remaining < batch.qty_total) refuse(409, 'З цієї партії вже списано товар — видалити її не можна')
    // Else the supplier would still be owed for it.
    if (batch.receipt_id) refuse(409, 'Ця партія — з прибуткової накладної: скасуйте накладну в «Обліку товару»')
    const why = { at, source: 'manual_edit', note: `Видалено партію #${batch.id}` } as const
    logAction(store, 'stock', `${skuOrName(row.id, row)}: видалено партію #${batch.id}, ${batch.qty_total} шт`, at)
    // What has come with no purchase stays when it is taken back.
    const qty = batch.was_there ? 0 : batch.qty_total
    return movedAnswer(store, removeBatch(store, row, { batch: batch.id, qty }, why))
  }),
  route(
    'PATCH /api/batches/:id/expiry',
    { right: 'stock_edit', body: { expires_at: field.maybe(field.day()) } },
    ({ store, params, body }) => {
      const { row, batch } = askedBatch(store, params.id)
      const dated = { ...batch, expires_at: body.expires_at ?? null }
      store.stock.put({ ...row, batches: row.batches.map((one) => (one === batch ? dated : one)) })
    },
  ),
  route('GET /api/master-stock/:sku/expiry', { right: ['stock', 'products'] }, ({ store, params }) =>
    settingsOf(rowOf(store, params.sku ?? '')),
  ),
  route(
    'PATCH /api/master-stock/:sku/expiry',
    {
      right: 'stock_edit',
      body: { track_expiry: field.flag().optional(), shelf_life_days: daysField, expiry_alert_days: daysField },
    },
    ({ store, params, body }) => settingsOf(store.stock.put({ ...askedRow(store, params.sku), ...body })),
  ),
]
