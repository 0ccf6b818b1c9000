import { maySeeCosts, mayUseShop } from '@/core/access'
import { MARKET_KEYS } from '@/core/vocab/channels'
import type { ColumnMapping, ProductImportPreview, ProductImportResult } from '@/stock/stock'
import { keepFirstPrice, keepOwnPrice } from '../catalogue/feedFacts'
import { placeSizes, saveModels, sizeTitles, wholeModels } from '../catalogue/fileModels'
import { askAboutOwnPieces, openOwnChannel } from '../catalogue/saveProduct'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { readSheetOf } from '../core/tables'
import { isSynced } from '../shops/shopFacts'
import { pricedBatches } from './batchFacts'
import { byArticleNow, cardsOf, isOwnCard, type ListingFacts, renewCard, toldCards, toldOwnCard } from './cardFacts'
import { addCard } from './cardLinks'
import { type Columns, splitTable } from './columns'
import { isCountedApart, shelfOf } from './places'
import { type FileProduct, PRODUCT_FIELDS, type ProductField, readProducts, withTotalCost } from './productFile'
import { setCost } from './purchases'
import {
  differingCards,
  ensureRow,
  kitBehind,
  rowOf,
  type StockFacts,
  setCardQty,
  setStock,
  tellsQty,
} from './stockFacts'
import { PRODUCT_TITLES } from './titles'
import { piecesToSend } from './toSend'
import { renamed } from './traits'

const SAMPLE_SIZE = 5
const MOST_PRODUCTS = 10_000
const FIELD_KEYS = Object.keys(PRODUCT_FIELDS) as ProductField[]

function chosenColumns(text: string): Columns<ProductField> {
  let sent: Record<string, unknown> | null
  try {
    sent = JSON.parse(text)
  } catch {
    return refuse(422, 'Не вдалося прочитати вибір колонок')
  }
  return Object.fromEntries(FIELD_KEYS.flatMap((key) => (Number.isInteger(sent?.[key]) ? [[key, sent?.[key]]] : [])))
}

type Importer = Pick<RouteCall, 'store' | 'user' | 'shopId' | 'at'>

/** Whose quantity the file tells: the own product's beside marketplaces that count apart, else all cards' unless they differ. */
function countedBy(call: Importer, row: StockFacts): StockFacts | ListingFacts | undefined {
  const { store } = call
  const isApart = isCountedApart(store, row.id) || !shelfOf(store, row)
  const own = isApart ? toldOwnCard(call, row.id) : undefined
  return own ?? (differingCards(store, row.id).length > 0 ? undefined : rowOf(store, row.id))
}

/** Where goods that are known get another quantity. */
function changesQty(call: Importer, product: FileProduct): 'everywhere' | 'here' | undefined {
  const { store } = call
  const row = rowOf(store, product.sku)
  if (!row || !tellsQty(row, product.qty) || kitBehind(store, row.id)) return undefined
  // Beside the marketplaces a new product begins with it.
  if (!shelfOf(store, row) && makesProduct(call, product)) return undefined
  const counted = countedBy(call, row)
  if (!counted || Math.max(0, product.qty) === counted.qty) return undefined
  return 'marketplace' in counted || toldCards(store, row.id).every(isOwnCard) ? 'here' : 'everywhere'
}

/** A file that names no price, as a list of counts, makes no product of goods that are sold somewhere already. */
function makesProduct(call: Importer, { sku, price, model }: FileProduct): boolean {
  if (model) return !model.isKnown
  const row = rowOf(call.store, sku)
  const isSold = row && (cardsOf(call.store, row.id).length > 0 || kitBehind(call.store, row.id))
  return !isSold || (price !== null && !toldOwnCard(call, row.id))
}

/** A new own product, or theirs with what the file tells anew. */
function putOwnCard(
  { store, at }: Importer,
  row: StockFacts,
  product: FileProduct,
  shop_id: number,
  sizes: ReadonlySet<string>,
  own?: ListingFacts,
) {
  const { sku, cost, category, pictures, description, listed_name, color, size, size_title } = product
  const told = {
    ...(listed_name && { listed_name }),
    ...(color && { color }),
    ...(size && { size, size_title }),
    ...(product.name && !sizes.has(own?.id ?? '') && { name: own ? renamed(own.name, product.name) : product.name }),
    ...(product.price !== null && { price: product.price }),
    ...(description && { description }),
    ...(pictures[0] && { image_url: pictures[0], images: pictures }),
  }
  if (own) return renewCard(store, { ...own, ...told })
  const { name, image_url, price } = row
  // Beside marketplaces that count apart it has what the file tells, whatever these hold.
  const qty = shelfOf(store, row) ? row.qty : product.qty && Math.max(0, product.qty)
  const card = { shop_id, marketplace: 'manual', sku, name, image_url, price, qty, ...told }
  addCard(store, card, at, { category, cost_price: cost })
}

/** The file's quantity is set, never added: sending it again doubles nothing. Tells what became of it. */
function setFileQty(call: Importer, row: StockFacts, qty: number | null): 'pushed' | 'left' | undefined {
  const { store, at } = call
  if (!tellsQty(row, qty)) return undefined
  const counted = countedBy(call, row)
  if (!counted) return qty === row.qty ? undefined : 'left'
  const source = store.ledger.where('sku', row.id).length > 0 ? 'manual_edit' : 'initial_import'
  const why = { at, source, note: 'Імпорт з файлу' } as const
  const left = Math.max(0, qty)
  if (left === counted.qty) return undefined
  if (!('marketplace' in counted)) return setStock(store, row.id, left, why)?.pushed.length ? 'pushed' : undefined
  setCardQty(store, counted, left, why)
  return undefined
}

const beginRow = (store: Store, { sku, name, category, pictures, price }: FileProduct) =>
  ensureRow(store, sku, {
    name,
    category,
    image_url: pictures[0] ?? '',
    price: price ?? 0,
    // Uncounted until the file tells: as 0 they would take the marketplaces' cards off sale once these are connected.
    qty: null,
  })

/** What becomes of a known cost: what was paid for goods is known better than any list tells it. */
function costOutcome(row: StockFacts | undefined, { cost }: FileProduct): 'new' | 'kept' | undefined {
  if (cost === null || cost === row?.cost_price) return undefined
  return row && pricedBatches(row.batches).some(({ was_there }) => !was_there) ? 'kept' : 'new'
}

/** `sizes`: the cards that are one of a product's. */
function importProduct(call: Importer, product: FileProduct, shop_id: number, sizes: ReadonlySet<string>) {
  const { store, at } = call
  const { cost, barcodes } = product
  const isNew = makesProduct(call, product)
  const row = beginRow(store, product)
  const own = toldOwnCard(call, row.id)
  if (isNew && !own) keepFirstPrice(store, row.id, product.price ?? 0)
  if (isNew || own) putOwnCard(call, row, product, shop_id, sizes, own)
  if (own && product.price) keepOwnPrice(store, own, product.price)
  for (const barcode of barcodes) store.scanCode.put({ id: barcode, sku: row.id })
  if (costOutcome(row, product) === 'new') setCost(store, row.id, cost, at)
  return setFileQty(call, row, product.qty)
}

/** The file tells what lies on the shelf: what is sold and not sent yet is among it. */
const toSendOf = (store: Store, { sku, qty }: FileProduct) =>
  qty === null ? 0 : piecesToSend(store, rowOf(store, sku)?.id ?? sku)

/** A marketplace's card keeps its price, also beside a new own product. */
const isSoldElsewhere = (store: Store, { sku }: FileProduct) =>
  cardsOf(store, rowOf(store, sku)?.id ?? '').some((card) => !isOwnCard(card))

function previewOf(call: Importer, products: readonly FileProduct[]) {
  const changes = products.flatMap((product) => changesQty(call, product) ?? [])
  const goods = wholeModels(products)
  const created = goods.filter((product) => makesProduct(call, product)).length
  const inStock = goods.filter(({ qty }) => (qty ?? 0) > 0)
  const costs = products.flatMap((product) => {
    const row = rowOf(call.store, product.sku)
    return row?.cost_price ? (costOutcome(row, product) ?? []) : []
  })
  return {
    stats: {
      items: goods.length,
      new: created,
      existing: goods.length - created,
      sizes: products.filter(({ model }) => model).length,
      uncounted: goods.filter(({ model }) => model?.isUncounted).length,
      with_qty: inStock.length,
      units: inStock.reduce((sum, { qty }) => sum + (qty ?? 0), 0),
      with_cost: goods.filter(({ cost }) => cost !== null).length,
      with_image: goods.filter(({ pictures }) => pictures.length > 0).length,
      new_qty: changes.length,
      pushed_qty: changes.filter((place) => place === 'everywhere').length,
      kept_prices: products.filter((product) => product.price !== null && isSoldElsewhere(call.store, product)).length,
      ...(maySeeCosts(call.user) && {
        new_costs: costs.filter((one) => one === 'new').length,
        kept_costs: costs.filter((one) => one === 'kept').length,
      }),
      to_send: sumOf(products, (product) => toSendOf(call.store, product)),
    },
    sample: products.slice(0, SAMPLE_SIZE).map(({ sku, name, qty, cost, price, pictures }) => ({
      sku,
      name,
      qty,
      cost,
      price,
      image: pictures[0] ?? null,
    })),
  }
}

export default [
  route(
    'POST /api/manual/import-file',
    {
      right: ['stock', 'catalog', 'listing'],
      body: {
        dry_run: field.flag().default(false),
        sku_from_barcode: field.flag().default(false),
        mapping: field.text(2_000).default(''),
        counts_shelf: field.flag().default(false),
      },
      prepare: ({ upload }) => readSheetOf(upload.needFile()),
    },
    (call) => {
      const { store, user, shopId, at, need, body, prepared } = call
      const table = splitTable(prepared.rows, PRODUCT_TITLES, sizeTitles(call))
      const { header, lines } = table
      const columns = body.mapping ? chosenColumns(body.mapping) : withTotalCost(lines, table.columns)
      const { products: listed, ...counts } = readProducts(table, columns, body.sku_from_barcode)
      if (listed.length > MOST_PRODUCTS) refuse(400, `За раз можна імпортувати до ${MOST_PRODUCTS} товарів`)
      const known = placeSizes(call, byArticleNow(store, listed))
      const products = known
        .filter(({ name, sku }) => name || rowOf(store, sku))
        .map((product) =>
          body.counts_shelf && product.qty !== null
            ? { ...product, qty: product.qty - toSendOf(store, product) }
            : product,
        )
      if (body.dry_run) {
        const { stats, sample } = previewOf(call, products)
        return {
          fields: FIELD_KEYS.map((key) => ({ key, label: PRODUCT_FIELDS[key] })),
          header,
          mapping: columns as ColumnMapping,
          unread_sheets: prepared.otherSheets,
          has_marketplaces: store.shop.all().some((shop) => MARKET_KEYS.some((key) => isSynced(shop, key))),
          stats: { ...counts, ...stats, no_name: known.length - products.length },
          sample,
        } satisfies ProductImportPreview
      }

      need('stock_edit')
      if (products.some(({ price }) => price !== null)) need('prices')
      if (products.length === 0) refuse(400, 'У файлі немає товарів з артикулом і назвою')
      const shops = store.shop.all().filter(({ id }) => (shopId ? id === shopId : mayUseShop(user, id)))
      const shop = shops.sort((a, b) => a.id - b.id)[0] ?? refuse(409, 'Спершу додайте свій магазин (ФОП)')
      const goods = wholeModels(products)
      const created = goods.filter((product) => makesProduct(call, product)).length
      // As its line tells, before a product with sizes makes it.
      for (const product of products) beginRow(store, product)
      saveModels(call, products, shop.id)
      const sizes = new Set(store.sizedProduct.all().flatMap((one) => one.sizes.map(({ card }) => card)))
      const outcomes = products.map((product) => importProduct(call, product, shop.id, sizes))
      const pushed = outcomes.filter((qty) => qty === 'pushed').length
      const differing = outcomes.filter((qty) => qty === 'left').length
      openOwnChannel(store, shop.id)
      askAboutOwnPieces(store, products, at)
      const result: ProductImportResult = { created, updated: goods.length - created, pushed, differing }
      logAction(store, 'product', `Імпорт з файлу: нових товарів ${created}, оновлено ${result.updated}`, at)
      return playedAnswer(result, products.map(({ sku }) => rowOf(store, sku)?.ttn_name ?? '').join(' '))
    },
  ),
]
