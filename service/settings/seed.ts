/*
 * Gives demo accounts their settings data: order numbers, knowledge entries, and for the owner
 * also a 1С exchange, referred sellers and a log. The preferences are set and the orders numbered
 * before all else, since the log lines print each order's local_no. The 'demo' account stops after
 * the knowledge entries; the other three steps run for 'owner' alone.
 */
import { orderStatusLabel } from '@/core/vocab/orderStatuses'
import { KB_TOPICS } from '@/settings/knowledge'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { kyivDay } from '../core/days'
import { type Common, commonBeside, type Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { changeUiPrefs } from '../core/uiPrefs'
import { numberOrders } from '../orders/orderNumbers'
import { takeCode } from './referralFacts'

/**
 * Takes fractions of a day as well: ago(0.05) is 72 minutes back.
 */
type Ago = (days: number) => string

function seedKnowledge({ knowledge }: Store) {
  const add = (title: string, content: string, sort_order: number, stock = false) =>
    knowledge.put({ id: knowledge.nextId(), title, content, sort_order, enabled: true, stock })
  // At most five topics are taken, with sort_order 0 to 4; the one at position 4 alone gets the
  // stock flag. A topic with no example is stored with empty content.
  for (const [position, { title, example = '' }] of KB_TOPICS.slice(0, 5).entries())
    add(title, example, position, position === 4)
  // -1 lies below the topics' 0 to 4, so in ascending order this entry comes first.
  add('Подарункове пакування', 'Запакуємо в крафтову коробку зі стрічкою за 60 грн, листівка безкоштовно.', -1)
}

function seedExchange(store: Store, ago: Ago) {
  // The figures agree with the log: 9 + 14 + 11 = 34 exported, and the two older successes, 14 +
  // 11, give 25. Keep them in step when an entry changes.
  store.oneCExchange.put({
    id: 'current',
    stock_enabled: false,
    only_existing: true,
    orders_enabled: true,
    cost_price_type: null,
    price_types: [
      { id: 'purchase', name: 'Закупівельна' },
      { id: 'wholesale', name: 'Гуртова' },
      { id: 'retail', name: 'Роздрібна' },
    ],
    log: [
      { at: ago(0.05), ok: true, text: 'Передано замовлень: 9' },
      { at: ago(1.05), ok: true, text: 'Передано замовлень: 14' },
      { at: ago(1.1), ok: false, text: 'Обмін перервано: 1С не підтвердила отримання' },
      { at: ago(2.05), ok: true, text: 'Передано замовлень: 11' },
    ],
    orders_exported: 34,
    orders_in_1c: 25,
  })
}

/** Days since each of them signed up, and how many months they have paid since. */
const REFERRED = [
  [423, 14],
  [184, 6],
  [95, 3],
  [40, 0],
  [12, 0],
] as const

function seedReferrals(store: Store, common: Common, user: number, ago: Ago) {
  // The code is taken only if this user has none and nobody else holds it. 430 days puts it before
  // the earliest sign-up, 423 days back.
  if (!common.referrer.get(user) && !common.referralCode.get('OLENA')) takeCode(common, user, 'OLENA', ago(430))
  for (const [days, months] of REFERRED) {
    // Payments come 30 days apart after the sign-up: [95, 3] pays 65, 35 and 5 days ago. Days must
    // exceed 30 times the months, or the last payment would fall in the future.
    const payments = Array.from({ length: months }, (_, month) => ({ amount: 690, at: ago(days - 30 * (month + 1)) }))
    store.referredSeller.put({ id: store.referredSeller.nextId(), user, signed_up_at: ago(days), payments })
  }
}

/** The last steps of the demo's history, as the team would have taken them. */
function seedLog(store: Store, ago: Ago) {
  const { owner, manager } = DEMO_ACCOUNTS
  const log = (actor_id: number, entity: string, summary: string, ts: string, shop_id?: number) => {
    const actor = commonBeside(store).account.get(actor_id)?.full_name ?? ''
    store.action.put({ id: store.action.nextId(), entity, summary, actor_id, actor, ts, shop_id })
  }
  // The stock before the edit is worked back from the ledger: qty_after 12 with delta -3 reads as
  // 15 → 12.
  for (const { sku, delta, qty_after, created_at } of store.ledger.where('source', 'manual_edit').slice(-4))
    log(owner, 'stock', `${sku}: залишок ${qty_after - delta} → ${qty_after} шт`, created_at)
  const handled = store.order.all().filter((order) => order.date_created > ago(5) && order.ttn_created_at)
  // Positions 0, 3, 6 and so on go to the owner, the two between them to the manager.
  for (const [position, order] of handled.slice(-20).entries()) {
    const summary = `Замовлення №${order.local_no}: статус «${orderStatusLabel(order).label}»`
    log(position % 3 ? manager : owner, 'order', summary, order.date_modified, order.shop_id)
  }
}

export const settingsSeed: Seed = {
  name: 'settings',
  version: 1,
  accounts: ['owner', 'demo'],
  // Numbers rise with the date only when all orders are there before the first one is given.
  isLast: true,
  run: ({ name, account, store, common, ago }) => {
    changeUiPrefs(store, { order_numbers: true, order_numbers_since: kyivDay(ago(45)) })
    numberOrders(store)
    seedKnowledge(store)
    if (name !== 'owner') return
    seedExchange(store, ago)
    seedReferrals(store, common, account, ago)
    seedLog(store, ago)
  },
}
