/*
 * Fills the owner's account with competitor scans, watched products and finished market runs. It
 * walks the market cards first, then queues and finishes each run on the spot with past dates,
 * without waiting for advanceRuns.
 */
import { suggestCategory } from '../catalogue/marketCategories'
import type { Seed } from '../core/seed'
import { changeRivalry, scan } from './competitorFacts'
import { isMarketCard } from './listings'
import { categoryUrl } from './playedMarket'
import { finishRun, queueRun } from './runFacts'

const WATCHED = ['TK-450', 'PB-20000', 'PLD-150']
/**
 * Kept from oldest to newest: runs get their ids in this order, and the routes take the highest id
 * as the newest.
 */
const RUNS = [
  { market: 'prom', goods: 'термокухоль', daysAgo: 9, isWeekly: false },
  { market: 'rozetka', goods: 'павербанк', daysAgo: 5, isWeekly: false },
  { market: 'prom', goods: 'посуд', daysAgo: 3, isWeekly: false },
  { market: 'prom', goods: 'термокухоль', daysAgo: 2, isWeekly: true },
] as const

export const productsSeed: Seed = {
  name: 'competitors',
  version: 2,
  accounts: ['owner'],
  after: ['cards'],
  run: ({ store, common, account, ago, random }) => {
    const watched = new Set<string>()
    for (const card of store.listing.all().filter(isMarketCard)) {
      const isWatched = WATCHED.includes(card.sku) && card.marketplace === 'prom'
      // Watched cards are scanned without a draw, others in about three cases of four. The scan
      // lies one to four days back: a draw of 0.5 gives 1 + floor(2) = 3.
      if (isWatched || random() < 0.75) scan(store, card, ago(1 + Math.floor(random() * 4)))
      // Two shops sell some of them under one name, which would read as the same line twice.
      if (!isWatched || watched.has(card.name)) continue
      watched.add(card.name)
      changeRivalry(store, card, { watched_since: ago(20) })
    }
    const owner = common.account.get(account)
    const user = { id: account, name: owner?.full_name ?? '', email: owner?.email ?? '' }
    for (const { market, goods, daysAgo, isWeekly } of RUNS) {
      const category = suggestCategory(market, goods)
      if (!category) continue
      const asked = { category_url: categoryUrl(market, category), products_target: market === 'prom' ? 150 : 60 }
      const run = queueRun(store, { ...asked, user: isWeekly ? null : user }, ago(daysAgo))
      // finishRun doesn't set started_at, so it is given here. The end comes 0.002 of a day later,
      // about 173 seconds.
      finishRun(store, { ...run, started_at: ago(daysAgo) }, ago(daysAgo - 0.002))
    }
  },
}
