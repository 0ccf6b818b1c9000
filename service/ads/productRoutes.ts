/*
 * Serves the product table of the ads hub: each row joins a product with its cost, margin, buyout,
 * stock and moderation. Rows are computed for every search hit before they are filtered, sorted
 * and cut to a page, since the filters, the sorting and the total depend on computed figures. A
 * user who may not see costs gets null for the cost and for everything derived from it.
 */
import type { AdsHubProductPage, AdsHubProductRecord, ProductColumn } from '@/ads/hubRecords'
import { maySeeCosts } from '@/core/access'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import type { RouteCall } from '../core/route'
import { projectsOf, verdictOf } from './adFacts'
import { type AdProduct, adProducts, isInStock } from './adProducts'
import { adsRoute } from './adsRoute'
import { BUYOUT_DEFAULT, buyoutShares, costOf } from './economics'

/**
 * The order doubles as the sorting rank: allowed is 0, restricted 1, prohibited 2.
 */
const VERDICTS = ['allowed', 'restricted', 'prohibited'] as const

const SORT_VALUES: Record<ProductColumn, (row: AdsHubProductRecord) => string | number | null> = {
  name: (row) => row.name,
  price: (row) => row.price,
  cost: (row) => row.cost,
  margin: (row) => row.margin_uah,
  margin_pct: (row) => row.margin_pct,
  buyout: (row) => row.buyout_pct,
  stock: (row) => row.stock,
  max_cpa: (row) => row.max_cpa_uah,
  moderation: ({ moderation }) => (moderation ? VERDICTS.indexOf(moderation.verdict) : null),
}

const QUERY = {
  q: field.cut(100),
  offset: field.whole(0, 1_000_000).default(0),
  limit: field.whole(1, 100).default(30),
  in_stock: field.flag().default(true),
  min_margin: field.number(0, 100).default(0),
  moderation: field.oneOf(VERDICTS).optional(),
  sort: field.oneOf(Object.keys(SORT_VALUES) as ProductColumn[]).default('max_cpa'),
  dir: field.oneOf(['asc', 'desc']).default('desc'),
}

/** What is unknown comes last in both directions. */
const byColumn = (column: ProductColumn, sign: number) => (one: AdsHubProductRecord, other: AdsHubProductRecord) => {
  const [first, second] = [SORT_VALUES[column](one), SORT_VALUES[column](other)]
  // This returns before `sign` is applied, which is what keeps nulls last: one null gives 1 or −1
  // whatever the direction, two give 0.
  if (first === null || second === null) return Number(first === null) - Number(second === null)
  return sign * (typeof first === 'string' ? first.localeCompare(String(second), 'uk') : first - Number(second))
}

/**
 * Only the first obstacle is told, with prohibition ahead of a missing photo and of stock;
 * `undefined` means that none applies.
 */
function blockReason(product: AdProduct, isProhibited: boolean) {
  if (isProhibited) return 'Заборонено для реклами'
  if (!product.image) return 'Немає фото'
  return isInStock(product) ? undefined : 'Немає в наявності'
}

function productRows(call: RouteCall, search: string): AdsHubProductRecord[] {
  const { store, user, now } = call
  // Prepared once for all rows; the loop only looks up each product.
  const buyoutOf = buyoutShares(store, now)
  return adProducts(call, search).map((product) => {
    const { card, name, sku, image, marketplaces, price, qty } = product
    const { cost, cost_source } = maySeeCosts(user) ? costOf(store, product) : { cost: null, cost_source: '' }
    const buyout = buyoutOf(product)
    // The default is already a share, while `buyout_pct` is a percentage. With a price of 1000, a
    // cost of 600 and a buyout of 80, the margin is 400, or 40 %, and the highest cost per order
    // is 320. An unknown buyout uses the default here but stays null in the row.
    const share = buyout.buyout_pct === null ? BUYOUT_DEFAULT : buyout.buyout_pct / 100
    const margin = cost === null ? null : rounded(price - cost)
    const project = projectsOf(store, card.sku).find(({ shop_id }) => call.isShopShown(shop_id))
    const moderation = verdictOf(project, product)
    // An unknown quantity is shown as 1 with `stock_known` false, so such products pass the
    // `in_stock` filter.
    return {
      key: card.sku,
      marketplace: card.marketplace,
      id: card.product_id,
      name,
      sku,
      image,
      marketplaces,
      price,
      cost,
      cost_source,
      ...buyout,
      moderation,
      margin_uah: margin,
      margin_pct: margin === null ? null : Math.round((margin / price) * 100),
      stock: qty ?? 1,
      stock_known: qty !== null,
      max_cpa_uah: margin === null ? null : rounded(margin * share),
      block_reason: blockReason(product, moderation?.verdict === 'prohibited'),
      project_id: project?.id,
    }
  })
}

export default [
  adsRoute('GET /api/adshub/products', { query: QUERY }, (call): AdsHubProductPage => {
    const { q, offset, limit, in_stock, min_margin, moderation, sort, dir } = call.query
    // An unknown margin counts as 0 here, so any minimum above zero hides the row; a minimum of 0
    // turns the filter off.
    const rows = productRows(call, q)
      .filter((row) => !in_stock || row.stock > 0)
      .filter((row) => !min_margin || (row.margin_pct ?? 0) >= min_margin)
      .filter((row) => !moderation || row.moderation?.verdict === moderation)
      .sort(byColumn(sort, dir === 'asc' ? 1 : -1))
    // `total` and `has_more` refer to the filtered rows: with 30 rows and a limit of 30 the first
    // page is also the last.
    const end = offset + limit
    return {
      items: rows.slice(offset, end),
      total: rows.length,
      has_more: end < rows.length,
      buyout_default: BUYOUT_DEFAULT,
    }
  }),
]
