import { addDays, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { goodPicture } from '../demo/goods'
import { NEW_GOODS } from '../demo/newGoods'
import { MAIN_PLACES, offerAt } from './cardsSeed'
import { receiptSum } from './goodsAccount'
import { receiveBatch, setCost } from './purchases'
import { purchaseCost } from './rates'
import { ensureRow, rowOf, setStock } from './stockFacts'
import { cancelReceipt, postReceipt } from './supplierFacts'

type Ago = (days: number) => string

const TEXTILE = 'ТОВ «Текстиль-Центр»'
const WORKSHOP = 'ФОП Мельничук І. В.'
const IMPORTER = 'ТОВ «Оптторг Дім»'

const RECEIPTS = [
  { daysAgo: 24, supplier: TEXTILE, doc_no: 'РН-1187', ranges: ['FTB'], delivery: 420, paid: 1 },
  { daysAgo: 19, supplier: IMPORTER, doc_no: '5531', ranges: ['TK-750', 'PLD'], delivery: 650, paid: 0.5 },
  { daysAgo: 11, supplier: WORKSHOP, doc_no: null, ranges: ['SVCH'], delivery: 0, paid: 1 },
  { daysAgo: 6, supplier: TEXTILE, doc_no: 'РН-1264', ranges: ['HUD', 'SHP'], delivery: 780, paid: 0.4 },
]
const IN_TRANSIT = [
  { daysAgo: 9, sku: 'PB-20000', qty_ordered: 60, unit_cost: 16.4, currency: 'USD', supplier_name: '1688' },
  { daysAgo: 5, sku: 'LMP-AK', qty_ordered: 30, unit_cost: 9.8, currency: 'USD', supplier_name: '1688' },
  { daysAgo: 3, sku: 'HUD-L', qty_ordered: 20, unit_cost: 572, currency: 'UAH', supplier_name: TEXTILE },
  { daysAgo: 1, sku: 'SVCH-L', qty_ordered: 24, unit_cost: 0, currency: 'UAH', supplier_name: null },
] as const

const goodsOf = (isOfRange: (range: string) => boolean) => NEW_GOODS.filter(({ range }) => isOfRange(range))
const piecesAt = (place: number) => 4 + ((place * 7) % 5) * 3

function addReceipts(store: Store, ago: Ago) {
  for (const { daysAgo, supplier, doc_no, ranges, delivery, paid } of RECEIPTS) {
    const goods = goodsOf((range) => ranges.includes(range))
    const lines = goods.map(({ sku, cost }, place) => ({ sku, qty: piecesAt(place), unit_cost: cost }))
    const head = { supplier_name: supplier, doc_no, doc_date: kyivDay(ago(daysAgo)), delivery_cost: delivery }
    // Entered with a mistake, and entered anew.
    if (supplier === IMPORTER)
      cancelReceipt(store, postReceipt(store, { ...head, lines: lines.slice(0, 2) }, ago(daysAgo)), ago(daysAgo))
    const receipt = postReceipt(store, { ...head, lines }, ago(daysAgo))
    store.supplierPayment.put({
      id: store.supplierPayment.nextId(),
      supplier_id: receipt.supplier_id,
      amount: paid === 1 ? receiptSum(receipt) : Math.round((receiptSum(receipt) * paid) / 1000) * 1000,
      paid_at: kyivDay(ago(daysAgo - 2)),
      note: paid === 1 ? null : 'Перша частина',
    })
  }
}

/** Cosmetics with dates: one batch is over, one is about to be. */
function addDatedBatches(store: Store, ago: Ago) {
  const today = kyivDay(ago(0))
  for (const [place, { sku, cost }] of goodsOf((range) => range === 'MSK').entries()) {
    const row = rowOf(store, sku)
    if (row) store.stock.put({ ...row, track_expiry: true, shelf_life_days: 365 })
    const batch = (qty: number, daysLeft: number) => ({
      qty,
      unit_cost: cost,
      expires_at: addDays(today, daysLeft),
      lot_code: `L${2410 + place * 7 + qty}`,
    })
    const batches = [batch(4, [-3, 9, 120][place] ?? 60), batch(12, 210)]
    receiveBatch(store, sku, batches, { at: ago(27), source: 'manual_topup', note: 'Нова партія' })
  }
}

export const purchasesSeed: Seed = {
  name: 'purchases',
  version: 1,
  accounts: ['owner'],
  after: ['cards'],
  run: ({ store, ago }) => {
    for (const [place, { sku, name, category, price, kg }] of NEW_GOODS.entries()) {
      ensureRow(store, sku, { name, category, price, weight_kg: kg, image_url: goodPicture(sku) })
      offerAt(store, sku, MAIN_PLACES, 1_001 + place, ago(28))
    }
    addReceipts(store, ago)
    addDatedBatches(store, ago)
    for (const [place, { sku }] of goodsOf((range) => range.startsWith('CHL')).entries()) {
      const purchase = { qty: piecesAt(place) + 6, ...purchaseCost(1.5, 'USD'), notes: '1688' }
      receiveBatch(store, sku, purchase, { at: ago(15), source: 'incoming_receive', note: '1688' })
    }
    for (const [place, { sku, cost }] of goodsOf((range) => range === 'VDR').entries()) {
      setStock(store, sku, piecesAt(place) + 14, { at: ago(190), source: 'initial_import' })
      setCost(store, sku, cost, ago(190))
    }
    for (const { daysAgo, ...goods } of IN_TRANSIT)
      store.incoming.put({
        ...goods,
        id: store.incoming.nextId(),
        name: null,
        qty_received: 0,
        ordered_at: ago(daysAgo),
      })
    store.scanCode.put({ id: '4820000000451', sku: 'TK-450' })
    store.scanCode.put({ id: '4820000001502', sku: 'PLD-150' })
  },
}
