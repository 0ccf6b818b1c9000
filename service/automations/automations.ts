import type { PresetKey, PresetSettings } from '@/automations/records'
import {
  type AutomationRuleRecord,
  DEFAULT_PAY_TEXT,
  RULE_DELAYS,
  type RuleConditions,
  type RuleEvent,
  STILL_EVENTS,
  TO_BUYER,
  WORK_HOURS,
  waitsForDay,
} from '@/automations/rule'
import { RUN_NAMES, type RunningRoutine } from '@/automations/runNames'
import { acceptMinutes, isRoutineOn } from '@/automations/shopRoutines'
import { keysOf } from '@/core/collections'
import { isPickup } from '@/core/vocab/carriers'
import { isOtherMarket } from '@/core/vocab/channels'
import { orderPhase } from '@/core/vocab/orderPhases'
import { paymentKind } from '@/core/vocab/payments'
import { hasOwnChat } from '../conversations/chatFacts'
import { actorOf } from '../core/actionLog'
import { DAY, HOUR, later } from '../core/days'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { disconnectedText, type ShopFacts, shippingShop } from '../shops/shopFacts'
import { SELLERS_DAY } from './dayNews'
import { type Action, type RunFacts, type Step, SWITCHED_OFF, type WorkHours } from './runFacts'

export type RuleFacts = Omit<AutomationRuleRecord, 'fired_7d'> & { id: number }
type PresetFacts = PresetSettings & { id: PresetKey; on: boolean }

declare module '../core/facts' {
  interface Facts {
    automationRule: RuleFacts
    automationPreset: PresetFacts
    automationPause: { id: string; since: string }
  }
}

/** `shipping`: the order has got its waybill, or has been paid with one. */
export type Occasion = RuleEvent | 'shipping'

/** An own rule, a preset or a shop's routine, in the one form in which they all run. */
export interface Automation {
  source: string
  name: string
  occasion: Occasion
  /** Whether the occasion begins a run for this order. */
  concerns?: (order: OrderFacts, store: Store) => boolean
  /** Checked when the time has come: an order that fails them leaves a skipped run. */
  conditions?: RuleConditions
  /** Only while the order is as the occasion has left it. */
  isStill?: boolean
  /** It promises to send the goods: who has to pay first is told how, or waits until he has paid. */
  isPromise?: boolean
  /** What it tells the buyer is as true once he has the goods. */
  isLasting?: boolean
  delayMs?: number
  steps: { action: Action; hours: WorkHours | null }[]
}

export const isToBuyer = (type: Action['type']) => TO_BUYER.includes(type)

const HEARD_BY_SELLER: readonly Action['type'][] = ['alert', 'telegram']
/** The standard automations write to buyers by day only, and wake no seller for a refused parcel. */
const standardHours = ({ type }: Action) =>
  isToBuyer(type) ? WORK_HOURS : HEARD_BY_SELLER.includes(type) ? SELLERS_DAY : null
const standardSteps = (...actions: Action[]) => actions.map((action) => ({ action, hours: standardHours(action) }))

const isAt =
  (...marketplaces: string[]) =>
  (order: OrderFacts) =>
    marketplaces.includes(order.marketplace)
const paysOnDelivery = (order: OrderFacts) => paymentKind(order.payment_option_name) === 'cod'

interface Preset extends Pick<Automation, 'occasion' | 'concerns'> {
  /** Of its first text; thanks in the seller's own words fit at any time. */
  isPromise?: boolean
  type: Action['type']
  initial: PresetSettings
}
const THANKS = '{імʼя}, дякуємо за замовлення #{номер}!'
export const PRESETS: Record<PresetKey, Preset> = {
  buyer_ttn: {
    occasion: 'in_transit',
    concerns: hasOwnChat,
    type: 'chat',
    initial: { delay: 'now', text: '{імʼя}, ваше замовлення #{номер} уже в дорозі. Номер ТТН: {ТТН}.' },
  },
  arrived_3d: {
    occasion: 'arrived',
    concerns: hasOwnChat,
    type: 'chat',
    initial: { delay: '3d', text: '{імʼя}, ваша посилка {ТТН} чекає у відділенні. Заберіть її, будь ласка.' },
  },
  prepay_qr: {
    occasion: 'new',
    concerns: (order) => hasOwnChat(order) && paysOnDelivery(order),
    type: 'pay',
    initial: { delay: 'now', percent: 30, text: DEFAULT_PAY_TEXT },
  },
  thanks: {
    occasion: 'confirmed',
    concerns: hasOwnChat,
    isPromise: true,
    type: 'chat',
    initial: { delay: '1h', text: `${THANKS} Уже готуємо його до відправлення.` },
  },
  refused_alert: {
    occasion: 'refused',
    type: 'alert',
    initial: { delay: 'now', text: 'Відмова від посилки: #{номер} ({майданчик}, {сума} грн). Зателефонуйте покупцю.' },
  },
  returned_alert: {
    occasion: 'returned',
    // No parcel brings back what was handed over without one.
    concerns: ({ stock_deducted, parcel }) => stock_deducted && parcel !== null,
    type: 'alert',
    initial: { delay: 'now', text: 'Посилка замовлення #{номер} повертається. Не забудьте прийняти її на склад.' },
  },
  canceled_alert: {
    occasion: 'canceled',
    // What the buyer or the marketplace has cancelled: whoever has pressed the button himself knows.
    concerns: (_, store) => actorOf(store) === null,
    type: 'telegram',
    initial: { delay: 'now', text: 'Скасовано замовлення #{номер} ({майданчик}, {сума} грн).' },
  },
  auto_ttn: { occasion: 'confirmed', type: 'ttn', initial: { filters: {}, ttn: {} } },
}

export const presetOf = (store: Store, id: PresetKey): PresetFacts => ({
  id,
  on: false,
  ...PRESETS[id].initial,
  ...store.automationPreset.get(id),
})

function ofPreset({ id, text, delay = 'now', percent, filters, ttn }: PresetFacts, order: OrderFacts): Automation {
  const { type, initial, isPromise, ...known } = PRESETS[id]
  const isStill = isPromise && text === initial.text
  const isLasting = isPromise && !isStill
  const payment = percent ? ({ amount: 'percent', value: percent, method: 'iban' } as const) : {}
  // With the waybill the buyer has been told «Відправлено». What he fetches himself, nobody sends.
  const said = isStill && (order.ttn || isPickup(order)) ? THANKS : text
  const steps = standardSteps({ type, text: said, ...payment, ...ttn })
  const delayMs = RULE_DELAYS[delay].hours * HOUR
  return {
    source: `preset:${id}`,
    name: RUN_NAMES[id],
    ...known,
    isStill,
    isPromise: isStill,
    isLasting,
    conditions: filters,
    delayMs,
    steps,
  }
}

const RECEIPT = standardSteps({ type: 'receipt' })
const REVIEW = '{імʼя}, дякуємо за покупку! Будемо вдячні за відгук: {відгук}'

const receiptOnDelivery = (concerns: Automation['concerns']) =>
  ({ occasion: 'delivered', concerns, steps: RECEIPT }) as const

function routinesOf(shop: ShopFacts, order: OrderFacts): Record<RunningRoutine, Omit<Automation, 'source' | 'name'>> {
  const isNew = () => orderPhase(order) === 'new'
  return {
    auto_accept: {
      occasion: 'new',
      concerns: () => isAt('prom', 'rozetka', 'epicentr')(order) && isNew(),
      delayMs: order.marketplace === 'epicentr' ? 0 : acceptMinutes(shop) * 60_000,
      steps: standardSteps({ type: 'accept' }),
    },
    ttn_status: {
      occasion: 'shipping',
      concerns: () => order.marketplace === 'prom' && isNew(),
      steps: standardSteps({ type: 'take' }),
    },
    sms_ttn: {
      occasion: 'shipping',
      concerns: () =>
        Boolean(shop.secrets.sms_api_token) &&
        // Its buyer may have heard of one that was made before.
        (order.ttn_created_at ?? order.date_created) >= (shop.details.sms_since ?? ''),
      steps: standardSteps({ type: 'sms_ttn' }),
    },
    paid_ttn: {
      occasion: 'shipping',
      concerns: () =>
        isAt('prom', 'rozetka')(order) &&
        order.payment_status === 'paid' &&
        paymentKind(order.payment_option_name) === 'online',
      steps: RECEIPT,
    },
    delivered_prom: {
      occasion: 'delivered',
      concerns: isAt('prom'),
      steps: standardSteps({ type: 'complete' }, { type: 'chat', text: REVIEW }),
    },
    receipt_prom: receiptOnDelivery(isAt('prom')),
    delivered_roz: receiptOnDelivery(isAt('rozetka')),
    delivered_other: receiptOnDelivery(() => isOtherMarket(order.marketplace)),
    delivered_manual: receiptOnDelivery(() => isAt('manual')(order) && paysOnDelivery(order) && Boolean(order.ttn)),
  }
}

function ofRule(rule: RuleFacts): Automation {
  const { id, name, event, conditions, delay, work_from, work_to } = rule
  const hours = rule.work_hours ? { from: work_from ?? WORK_HOURS.from, to: work_to ?? WORK_HOURS.to } : null
  const hoursOf = ({ type }: Action) => hours ?? (isToBuyer(type) && waitsForDay(rule) ? WORK_HOURS : null)
  return {
    source: `rule:${id}`,
    name,
    occasion: event,
    conditions,
    isStill: rule.still && delay !== 'now' && STILL_EVENTS.includes(event),
    delayMs: (delay === 'custom' ? (rule.delay_hours ?? 0) : RULE_DELAYS[delay].hours) * HOUR,
    steps: rule.actions.map((action) => ({ action, hours: hoursOf(action) })),
  }
}

/** A routine is switched shop by shop. */
const pauseId = (source: string, shopId = 0) => (source.startsWith('routine:') ? `${source} ${shopId}` : source)
const settled = (step: Step): Step =>
  step.note === SWITCHED_OFF ? { ...step, note: 'Пропущено під час перерви' } : step
/** The ФОП whose switch has begun it. */
function deciderOf(store: Store, { order, shop_id, steps }: RunFacts): number {
  const sold = steps.some(({ action }) => action.type === 'receipt') && store.order.get(order)
  return (sold && receiptDecider(store, sold)?.id) || shop_id
}
/** What was on until now goes on noting what it misses, for whoever switches it on again. */
export function notePause(store: Store, source: string, [was, is]: [boolean, boolean], at: string, shopId = 0) {
  const id = pauseId(source, shopId)
  if (was && !is) {
    store.automationPause.put({ id, since: at })
    // What the last pause has left, the seller has decided about.
    for (const run of store.automationRun.where('source', source))
      if (run.steps.some(({ note }) => note === SWITCHED_OFF) && (!shopId || deciderOf(store, run) === shopId))
        store.automationRun.put({ ...run, steps: run.steps.map(settled) })
  }
  if (is && store.automationPause.get(id)) store.automationPause.remove(id)
}
const PAUSE_DAYS = 14

interface Known extends Automation {
  isOn: boolean
  /** The ФОП whose switch that is. */
  decidedBy?: number
}
/** Each ФОП decides about the receipts of his own register. For a marketplace that he doesn't sell at he has no switch. */
function receiptDecider(store: Store, order: OrderFacts): ShopFacts | undefined {
  const shipping = shippingShop(store, order)
  return disconnectedText(shipping, order.marketplace) ? undefined : shipping
}

/** All that is there for this order, and whether it is on. */
function allFor(store: Store, order: OrderFacts): Known[] {
  const shop = store.shop.get(order.shop_id)
  if (!shop || shop.is_active === false) return []
  const routines = routinesOf(shop, order)
  const presets = keysOf(PRESETS).map((key) => presetOf(store, key))
  const rules = store.automationRule.all().toSorted((one, other) => one.id - other.id)
  return [
    ...keysOf(routines).map((key) => {
      const decider = (routines[key].steps === RECEIPT && receiptDecider(store, order)) || shop
      const known = { name: RUN_NAMES[key], source: `routine:${key}`, decidedBy: decider.id }
      return { ...routines[key], ...known, isOn: isRoutineOn(decider, key) }
    }),
    ...presets.map((preset) => ({ ...ofPreset(preset, order), isOn: preset.on })),
    ...rules.map((rule) => ({ ...ofRule(rule), isOn: rule.enabled })),
  ]
}
export const automationsFor = (store: Store, order: OrderFacts): Automation[] =>
  allFor(store, order).filter(({ isOn }) => isOn)

/** Those that were switched off lately. What accepts and sends finds its orders by itself once it goes on. */
export const pausedFor = (store: Store, order: OrderFacts, at: string): Automation[] =>
  store.automationPause.all().length === 0
    ? []
    : allFor(store, order).filter(({ isOn, source, steps, decidedBy }) => {
        const pause = isOn ? undefined : store.automationPause.get(pauseId(source, decidedBy))
        const isMissed =
          source.startsWith('rule:') || steps.some(({ action: { type } }) => isToBuyer(type) || type === 'receipt')
        return isMissed && pause !== undefined && pause.since > later(at, -PAUSE_DAYS * DAY)
      })
