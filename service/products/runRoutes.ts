/*
 * Serves the market analysis pages: starting, listing, cancelling and deleting runs, and reading
 * sellers and their history out of the results. Handlers work on the stored runs, which runFacts
 * queues and finishes, so a request to analyze just queues a run and answers at once. Reports,
 * seller pages and timelines are derived from the stored run on each request. Each route asks for
 * the same right, and the report narrows the seller's own goods further by shop.
 */
import { mayUseShop } from '@/core/access'
import type { MarketReportRecord, SellerHistoryRecord, SellerProductsRecord } from '@/products/marketReport'
import { type MarketRunsAnswer, marketOfAddress, NOT_A_CATEGORY } from '@/products/marketRun'
import { askAi } from '../core/ai'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { refuse, route } from '../core/route'
import type { Call } from './listings'
import { conclusionOn, figuresOfRun, sellerSnapshots } from './marketFigures'
import { isSellerOf, sellerUrl, topicOf } from './playedMarket'
import { productsOfRun, queueRun, runRecord } from './runFacts'

const right = 'market'
const force = field.flag().default(false)
const MOST_QUEUED = 10
const SPARKLINE_DAYS = 56

/**
 * The result is used as a run straight away, so refuse has to end the request and not return. An
 * id that isn't a number finds nothing and ends as 404 too.
 */
const askedRun = ({ store, params }: Call) =>
  store.marketRun.get(Number(params.id)) ?? refuse(404, 'Аналіз не знайдено')
/**
 * Newest means the highest id, not the latest finish. toSorted copies, so the store's own list
 * keeps its order.
 */
const newestRuns = ({ store }: Call) => store.marketRun.all().toSorted((a, b) => b.id - a.id)

export default [
  route(
    'GET /api/market/runs',
    { right, query: { limit: field.whole(1, 200).default(60) } },
    (call): MarketRunsAnswer => ({
      items: newestRuns(call)
        .filter(({ status }) => status !== 'queued')
        .slice(0, call.query.limit)
        .map((run) => runRecord(run, call.now)),
      queued: call.store.marketRun.where('status', 'queued').map(({ id }) => ({ id })),
    }),
  ),
  /** What was scanned within a day, or is being scanned, is not scanned again. */
  route(
    'POST /api/market/analyze',
    { right, body: { category_url: field.filled(2_000), target_products: field.whole(10, 200).default(150), force } },
    (call) => {
      const { store, user, now, at } = call
      const { category_url, target_products } = call.body
      if (!marketOfAddress(category_url)) refuse(400, NOT_A_CATEGORY)
      // A bigger run answers a smaller request, but not the other way round: a run of 150 products
      // serves a request for 100, while a request for 200 needs a new one. Addresses must match to
      // the letter.
      const same = newestRuns(call).filter(
        (run) => run.category_url === category_url && run.products_target >= target_products,
      )
      const done = same.find(
        ({ status, finished_at }) => status === 'success' && (finished_at ?? '') > timeBefore(now, 1),
      )
      // The force flag passes over a finished run, but not over the next check: an equal run that
      // is waiting or under way is never doubled.
      if (done && !call.body.force) return { reused_existing: true, existing_run_id: done.id }
      if (same.some(({ status }) => status === 'queued' || status === 'running')) return { reused_existing: false }
      // Counts waiting runs, not the running one. It stands after the check for an equal run, so
      // repeating a request that is already in the queue isn't refused when the queue is full.
      if (store.marketRun.where('status', 'queued').length >= MOST_QUEUED)
        refuse(429, 'Черга заповнена — дочекайтеся попередніх аналізів')
      const starter = { id: user.id, name: user.full_name ?? '', email: user.email }
      queueRun(store, { category_url, products_target: target_products, user: starter }, at)
      return { reused_existing: false }
    },
  ),
  route('GET /api/market/runs/:id', { right }, (call): MarketReportRecord => {
    const run = askedRun(call)
    const category = { name: run.category_name, url: run.category_url }
    // The run holds goods from the seller's different shops, so those of shops this member may not
    // use are taken out before the figures are made. Until the run succeeds there are no figures,
    // and spreading false adds no fields.
    const own = run.own.filter(({ shop_id }) => mayUseShop(call.user, shop_id))
    return { run: runRecord(run, call.now), category, ...(run.status === 'success' && figuresOfRun(run, own)) }
  }),
  route('POST /api/market/runs/:id/cancel', { right }, (call) => {
    const run = askedRun(call)
    if (run.status !== 'running' && run.status !== 'queued') refuse(409, 'Цей аналіз уже завершено')
    // The count must be taken while the status is still running, because runRecord works it out
    // from the clock just for that status; a queued run gives its stored 0.
    const { products_scraped } = runRecord(run, call.now)
    // A canceled run is no longer picked up by advanceRuns, but its finished_at still counts
    // there: the next queued run starts no earlier than this moment.
    call.store.marketRun.put({ ...run, status: 'canceled', products_scraped, finished_at: call.at })
  }),
  route('DELETE /api/market/runs/:id', { right }, (call) => {
    call.store.marketRun.remove(askedRun(call).id)
  }),
  route('POST /api/market/runs/:id/ai-summary', { right, query: { force } }, (call) => {
    const run = askedRun(call)
    if (run.status !== 'success') refuse(409, 'Цей аналіз не має результатів')
    // An existing summary is kept and nothing is asked again unless force is set.
    if (run.ai_summary && !call.query.force) return
    const asked = { feature: 'market_summary', prompt: run.category_name }
    call.store.marketRun.put({
      ...run,
      ai_summary: askAi(call.store, asked, call.at, () => conclusionOn(figuresOfRun(run))),
    })
  }),

  route('GET /api/market/runs/:id/sellers-sparkline', { right }, (call) => {
    // The timelines come keyed by seller, and each is cut down to its row of 30-day review totals.
    const timelines = [...sellerSnapshots(askedRun(call), SPARKLINE_DAYS)]
    return {
      sparklines: Object.fromEntries(
        timelines.map(([seller, weeks]) => [seller, weeks.map((week) => week.reviews_30d_total)]),
      ),
    }
  }),
  route('GET /api/market/runs/:id/seller/:seller', { right }, (call): SellerProductsRecord => {
    const run = askedRun(call)
    const seller = Number(call.params.seller)
    // An unknown or non-numeric seller matches no product, which gives the 404 below. The totals
    // cover this seller's products within the run, not the whole shop on the market.
    const products = productsOfRun(run).filter(({ seller_id }) => seller_id === seller)
    if (products.length === 0) refuse(404, 'Продавця не знайдено')
    return {
      seller: { url: sellerUrl(topicOf(run.category_url).market, seller) },
      products,
      total_reviews_30d: sumOf(products, ({ reviews_30d }) => reviews_30d),
      total_reviews: sumOf(products, ({ reviews_total }) => reviews_total),
    }
  }),
  route(
    'GET /api/market/sellers/:id/history',
    { right, query: { days: field.whole(1, 365).default(90) } },
    (call): SellerHistoryRecord => {
      const seller = Number(call.params.id)
      // A seller's id has meaning within a topic, so the history is drawn from the newest
      // successful run whose topic has that seller. With no such run the timeline is empty.
      const run = newestRuns(call).find(
        ({ status, category_url }) => status === 'success' && isSellerOf(topicOf(category_url), seller),
      )
      const timeline = (run && sellerSnapshots(run, call.query.days).get(seller)) ?? []
      // Last snapshot minus first: 40 products at the start and 46 at the end give 6. An empty
      // timeline or a single snapshot gives 0.
      const changeOf = (figure: 'products_count' | 'reviews_30d_total') =>
        (timeline.at(-1)?.[figure] ?? 0) - (timeline[0]?.[figure] ?? 0)
      return {
        timeline,
        summary: { delta_sku: changeOf('products_count'), delta_reviews_30d: changeOf('reviews_30d_total') },
      }
    },
  ),
]
