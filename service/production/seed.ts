import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { goodPicture } from '../demo/goods'
import { MAIN_PLACES, offerAt } from '../stock/cardsSeed'
import { ensureRow } from '../stock/stockFacts'
import { saveDocument } from './documentFacts'
import { askedMaterial, postCount } from './materialFacts'
import { cancelOrder, completeOrder, planOrder, workersOf } from './orderFacts'
import { cancelPurchase, orderPurchase, payPurchase, receivePurchase, recordPayment } from './purchaseFacts'
import { type RecipeFacts, saveRecipe } from './recipeFacts'
import { addStage } from './stageFacts'

type Ago = (days: number) => string

const LINEN = { id: 1, code: 'LN-150', name: 'Льон натуральний, ширина 150 см', unit: 'м', reorder_point: 15 }
const THREAD = { id: 2, code: 'NT-40', name: 'Нитки бавовняні № 40', unit: 'шт', reorder_point: 4 }
const TAPE = { id: 3, code: 'TSM-10', name: 'Тасьма кіперна 10 мм', unit: 'м', reorder_point: 0 }
const WAX = { id: 4, code: 'VSK-SOY', name: 'Віск соєвий', unit: 'кг', reorder_point: 3 }
const OIL = { id: 5, code: 'OL-LAV', name: 'Аромаолія «Лаванда»', unit: 'мл', reorder_point: 400 }
const GLASS = { id: 6, code: 'SKL-250', name: 'Склянка 250 мл', unit: 'шт', reorder_point: 30 }
const WICK = { id: 7, code: 'GNT-12', name: 'Ґніт бавовняний 12 см', unit: 'шт', reorder_point: 0 }

const WEAVER = {
  id: 1,
  name: 'ТОВ «Поліський льон»',
  phone: '+380671204455',
  email: 'zbut@polissia-lon.test',
  note: 'Від 10 м, відправка щовівторка',
}
const CHANDLER = { id: 2, name: 'Свічкова крамниця «Віск і ґніт»', phone: '+380503318790', email: null, note: null }
const PACKER = { id: 3, name: 'ФОП Гнатюк О. П.', phone: null, email: null, note: 'Пакування, бирки' }

const of = (material: { id: number }, qty_per: number) => ({ material_id: material.id, qty_per })
const bought = (material: { id: number }, qty_ordered: number, unit_price: number) => ({
  material_id: material.id,
  qty_ordered,
  unit_price,
})

function addRecipes(store: Store) {
  const usual = { output_qty: 10, overhead_cost: 40, shelf_life_days: 0, min_stock: 0 }
  const add = (
    finished_sku: string,
    name: string,
    rest: Pick<Parameters<typeof saveRecipe>[1], 'items' | 'labor_cost'> & Partial<typeof usual>,
  ) => saveRecipe(store, { ...usual, finished_sku, name, ...rest })
  const jarLine = { component_sku: 'SKL-GNT', qty_per: 10 }
  return {
    towel: add('RSH-LN', 'Рушник кухонний лляний 45×70 см', {
      labor_cost: 220,
      items: [of(LINEN, 2.4), of(THREAD, 0.5), of(TAPE, 1.2)],
    }),
    cloth: add('DRZ-LN', 'Доріжка на стіл лляна 40×140 см', {
      labor_cost: 380,
      min_stock: 90,
      items: [of(LINEN, 4.5), of(THREAD, 1)],
    }),
    jar: add('SKL-GNT', 'Склянка з ґнотом (заготовка)', {
      labor_cost: 30,
      overhead_cost: 0,
      items: [of(GLASS, 10), of(WICK, 10)],
    }),
    candle: add('SVCH-PRV', 'Свічка соєва «Прованс» у склі 200 г', {
      labor_cost: 150,
      shelf_life_days: 540,
      min_stock: 120,
      items: [jarLine, of(WAX, 1.9), of(OIL, 120)],
    }),
  }
}
type Recipes = ReturnType<typeof addRecipes>

function plan(store: Store, recipe: RecipeFacts, qty: number, worker?: number, stage_id?: number) {
  const { id: bom_id, finished_sku, name: finished_name } = recipe
  const order = planOrder(store, { bom_id, finished_sku, finished_name, qty, specs: null, note: null })
  const assignee_id = worker === undefined ? null : (workersOf(store)[worker]?.id ?? null)
  return store.productionOrder.put({ ...order, assignee_id, stage_id: stage_id ?? order.stage_id })
}

/** A purchase from each supplier and a run of each product, month after month. */
function addHalfYear(store: Store, { cloth, jar, candle }: Recipes, ago: Ago) {
  for (const [month, pieces] of [8, 10, 14, 12, 16, 20].entries()) {
    const daysAgo = 158 - month * 30
    const fabrics = [bought(LINEN, 4 + pieces / 2, 205 + month * 4), bought(THREAD, 2, 38), bought(TAPE, 5, 4.5)]
    const candleware = [
      bought(WAX, pieces / 4, 235),
      bought(OIL, pieces * 15, 1.85),
      bought(GLASS, pieces + 4, 21),
      bought(WICK, 25, 1.6),
    ]
    for (const [supplier, items] of [
      [WEAVER, fabrics],
      [CHANDLER, candleware],
    ] as const) {
      const purchase = receivePurchase(
        store,
        orderPurchase(store, { supplier_id: supplier.id, extra_cost: 90, note: null, items }),
        ago(daysAgo),
      )
      if (month < 5 || supplier === CHANDLER) payPurchase(store, purchase, ago(daysAgo))
    }
    completeOrder(
      store,
      plan(store, cloth, pieces, month % 2),
      { scrap_qty: month % 3 === 2 ? 1 : 0 },
      ago(daysAgo - 3),
    )
    completeOrder(store, plan(store, jar, pieces + 2, 1), {}, ago(daysAgo - 4))
    completeOrder(store, plan(store, candle, pieces, 0), { scrap_qty: month % 2 }, ago(daysAgo - 5))
  }
}

function addWorkInHand(store: Store, { towel, cloth, jar, candle }: Recipes, ago: Ago) {
  recordPayment(store, WEAVER.id, null, 1_500, ago(2))
  cancelPurchase(
    store,
    orderPurchase(store, {
      supplier_id: PACKER.id,
      extra_cost: 0,
      note: 'Немає потрібної ширини',
      items: [bought(TAPE, 50, 4.2)],
    }),
  )
  const linen = orderPurchase(store, {
    supplier_id: WEAVER.id,
    extra_cost: 180,
    note: 'Рахунок № 418',
    items: [bought(LINEN, 30, 228), bought(THREAD, 6, 38)],
  })
  receivePurchase(store, linen, ago(1), [{ item_id: 1, qty: 12 }])
  orderPurchase(store, {
    supplier_id: CHANDLER.id,
    extra_cost: 120,
    note: null,
    items: [bought(OIL, 500, 1.9), bought(GLASS, 60, 21)],
  })
  const lines = [{ material_id: LINEN.id, actual_qty: askedMaterial(store, LINEN.id).qty - 0.4 }]
  postCount(store, { note: 'місячна інвентаризація', lines }, ago(1))

  const packing = addStage(store, 'Пакування')
  completeOrder(store, plan(store, towel, 10, 1), {}, ago(0))
  cancelOrder(store, plan(store, cloth, 5))
  plan(store, jar, 10, 1, 3)
  plan(store, candle, 10, 0, packing.id)
  plan(store, towel, 40, 1, 2)
  plan(store, cloth, 12)
  planOrder(store, {
    finished_sku: 'SKT-IND',
    finished_name: 'Скатертина лляна на замовлення',
    qty: 1,
    bom_id: null,
    specs: 'Овальна, 160×240 см\nВишивка ініціалів «О. К.» у куті',
    note: 'Для ресторану «Панорама»',
  })
}

function addDocuments(store: Store, ago: Ago) {
  const shop_id = Math.min(...store.shop.all().map(({ id }) => id))
  const buyer = {
    buyer_name: 'ТОВ «Готель Надія»',
    buyer_edrpou: '41230987',
    buyer_address: 'м. Львів, вул. Городоцька, 65',
  }
  const usual = { ...buyer, shop_id, number: null, vat_percent: 0, note: 'Договір № 14' }
  const goods = [
    { name: 'Рушник кухонний лляний 45×70 см', qty: 40, unit: 'шт', price: 165 },
    { name: 'Доріжка на стіл лляна 40×140 см', qty: 12, unit: 'шт', price: 340 },
  ]
  saveDocument(store, { ...usual, doc_type: 'invoice', doc_date: kyivDay(ago(12)), items: goods })
  saveDocument(store, { ...usual, doc_type: 'waybill', doc_date: kyivDay(ago(8)), items: goods })
  const work = [{ name: 'Вишивка логотипу на текстилі', qty: 52, unit: 'шт', price: 35 }]
  saveDocument(store, { ...usual, doc_type: 'act', doc_date: kyivDay(ago(8)), items: work })
}

export const productionSeed: Seed = {
  name: 'production',
  version: 2,
  accounts: ['owner'],
  after: ['purchases'],
  run: ({ store, ago }) => {
    for (const material of [LINEN, THREAD, TAPE, WAX, OIL, GLASS, WICK])
      store.material.put({ ...material, qty: 0, avg_cost: 0, shelf_life_days: 0, note: null })
    for (const supplier of [WEAVER, CHANDLER, PACKER]) store.rawSupplier.put(supplier)
    const recipes = addRecipes(store)
    for (const [recipe, price, pictured] of [
      [recipes.cloth, 390, 'RSH-LN'],
      [recipes.candle, 289, 'SVCH-L'],
    ] as const)
      ensureRow(store, recipe.finished_sku, {
        name: recipe.name ?? '',
        category: 'Текстиль і дім',
        price,
        image_url: goodPicture(pictured),
      })
    addHalfYear(store, recipes, ago)
    for (const [place, { finished_sku }] of [recipes.cloth, recipes.candle].entries())
      offerAt(store, finished_sku, MAIN_PLACES, 2_001 + place, ago(4))
    addWorkInHand(store, recipes, ago)
    addDocuments(store, ago)
  },
}
