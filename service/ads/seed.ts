/*
 * Fills the demo owner's account with ad projects about a month old. For each listed product that
 * adProducts finds, it creates a project and its creatives; where a campaign is given, it goes on
 * to the ad sets, their daily spend and the orders they brought. Creatives, ad sets and the listed
 * ads are matched by position, so their order has to stay the same all the way through. Spend and
 * orders draw on one random source, and one running order number is shared by the campaigns.
 */
import { QUICK_STYLES } from '@/ads/generation'
import { kyivDay } from '../core/days'
import type { Seed } from '../core/seed'
import { OrderReplay } from '../demo/orders'
import { AD_ORDER_TAG, createProject, noteAdOrder } from './adFacts'
import { adProducts } from './adProducts'
import { writeAdTexts } from './adTexts'
import { replaceAdSets, setSpend } from './campaignFacts'
import { addCreative, addPicture, creativeCode } from './creativeFacts'
import { clip } from './creativeFiles'
import { calculate } from './economics'
import { recipeOf } from './jobRoutes'

interface DemoAd {
  title: string
  /** A quick style for a picture, else a clip's name. */
  look: string
  /** Spent each day from so many days ago until yesterday. */
  daily: number
  days: number
  /** How many days ago each of its orders came. */
  orders: number[]
  isScaled?: boolean
}
const ad = (title: string, look: string, daily: number, days: number, orders: number[], isScaled = false): DemoAd => ({
  title,
  look,
  daily,
  days,
  orders,
  isScaled,
})

/**
 * A campaign or draft flag is left out where it does not apply, and run() tests for the key, not
 * its value. Each order's age stays below its ad's days, so it falls on a day with spend: 28 of
 * 29, 11 of 12, 4 of 5.
 */
const PROJECTS = [
  {
    sku: 'PB-10000',
    campaign: { name: 'Павербанк 001', currency: 'USD', budget: 5 },
    ads: [
      ad(
        'Світло вимкнули — телефон живий',
        'neon',
        3.2,
        29,
        [28, 27, 25, 24, 22, 20, 19, 17, 16, 14, 13, 11, 10, 8, 7, 6, 5, 3, 2, 1],
        true,
      ),
      ad('Велика ціна', 'tovarka', 2.1, 12, [11, 9, 7, 6, 2]),
      ad('Характеристики', 'techno', 2.4, 5, [4, 1]),
      ad('На білому тлі', 'clean', 3.6, 9, []),
    ],
  },
  {
    sku: 'PSTL-15',
    campaign: { name: 'Постіль 002', currency: 'UAH', budget: 170 },
    ads: [
      ad('Волошки зранку', 'premium', 75, 18, [17, 15, 13, 12, 9, 8, 3]),
      ad('Перший вечір удома', 'soft', 130, 10, [8, 6]),
    ],
  },
  { sku: 'TK-450', ads: [ad('Гаряче до вечора', 'clean', 0, 0, [])] },
  { sku: 'PDSH-M', ads: [], isDraft: true },
] as const

/** Ad orders have numbers of their own, clear of the other demo orders. */
const FIRST_ORDER = 200_000

export const adsSeed: Seed = {
  name: 'ads',
  version: 2,
  accounts: ['owner'],
  after: ['orders', 'cards', 'catalogue'],
  run: ({ store, now, ago, random }) => {
    const settings = { meta_pixel_id: '748201936455102', landing_phone: '+380671234567', ship_cutoff: '15:00' }
    store.adSettings.put({ id: 'current', ...settings, warranty_text: '14 днів на повернення · 12 місяців гарантії' })
    const products = adProducts({ store, now, isShopShown: () => true }, '')
    // Carries on from one campaign to the next. The first has 20 + 5 + 2 = 27 orders, so with a
    // set for each of its ads the second starts after 200027.
    let lastOrder = FIRST_ORDER

    for (const demo of PROJECTS) {
      const product = products.find(({ sku }) => sku === demo.sku)
      if (!product) continue
      const { id: project_id, shop_id } = createProject(store, product, ago(31))
      const landing = store.landing.get(project_id)
      if (landing && !('isDraft' in demo)) store.landing.put({ ...landing, published_at: ago(30) })
      const creativeIds = demo.ads.map(({ title, look }) => {
        const style = QUICK_STYLES.find(({ key }) => key === look)
        if (style) return addPicture(store, project_id, title, recipeOf(product, style, '4x5'), ago(30)).id
        return addCreative(store, { kind: 'video', title, project_id, ...clip(look) }, ago(30)).id
      })
      if (!('campaign' in demo)) continue

      const { name, currency, budget } = demo.campaign
      const campaign = store.adCampaign.put({
        id: store.adCampaign.nextId(),
        project_id,
        shop_id,
        name,
        currency,
        product_name: product.name,
        status: 'live',
        texts: writeAdTexts(product),
        per_creative_daily: budget,
        calc: calculate(store, product, { refund_cost_uah: '140' }, now),
        launched_at: ago(30),
      })
      const replay = new OrderReplay(random, now, { marketplace: 'manual', shop_id, after_id: lastOrder })
      const lines = [
        { sku: product.sku, name: product.name, image_url: product.image, price: product.price, quantity: 1 },
      ]
      for (const [place, set] of replaceAdSets(store, campaign, creativeIds).entries()) {
        const { daily = 0, days = 0, orders = [], isScaled } = demo.ads[place] ?? {}
        // The budget goes up by a fifth: 5 becomes 6 a day.
        if (isScaled) store.adSet.put({ ...set, slot: 'scale', daily_budget: budget * 1.2 })
        // Goes from the oldest day to yesterday, so days = 0 writes nothing. The daily sum varies
        // between 75% and 125%: 3.2 gives 2.4 to 4. The set is read from the store again, as `set`
        // is the copy from before the scaling above.
        for (let day = days; day > 0; day--)
          setSpend(store, store.adSet.get(set.id) ?? set, kyivDay(ago(day)), daily * (0.75 + random() / 2))
        for (const daysAgo of orders) {
          const fate = daysAgo === 13 || daysAgo === 22 ? 'refused' : daysAgo === 19 ? 'canceled' : 'delivered'
          replay.add(daysAgo, fate, { lines, payment_option_name: 'Накладений платіж', tags: [AD_ORDER_TAG] })
          // The counter goes up once for each order added to the replay, in the same sequence. If
          // the two got out of step, orders would be credited to the wrong creative.
          noteAdOrder(store, { id: ++lastOrder }, project_id, creativeCode(set.creative_id))
        }
      }
      replay.run(store)
    }
  },
}
