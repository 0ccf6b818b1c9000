/*
 * Defines what an automation rule is made of: its events, delays, actions, conditions and waybill
 * options, with their labels. The keys of the label tables double as the types of the record
 * fields, so a table and the values allowed in a record change together. The functions below work
 * on those records without changing them: they tell whether an action suits an event, which text
 * is missing, what a rule is called, and which variables of a message can be filled in.
 */
import { gapIn, spelling } from '@/core/spelling'
import type { CarrierKey } from '@/core/vocab/carriers'
import type { ConnectedKey, MarketKey } from '@/core/vocab/channels'

/** What people type stays text; what the client sets is a number. */
type Typed = string | number | null

export const RULE_EVENTS = {
  new: 'нове замовлення',
  confirmed: 'прийнято',
  paid: 'оплачено',
  in_transit: 'в дорозі',
  arrived: 'у відділенні',
  delivered: 'покупець забрав посилку',
  refused: 'відмова від посилки',
  returned: 'повернення',
  canceled: 'скасовано',
  reply: 'покупець відповів у чаті',
} as const
/**
 * Taken from the table, so an event added there is at once allowed in the types here.
 */
export type RuleEvent = keyof typeof RULE_EVENTS

export const REPLY_KINDS = {
  confirm: { chip: 'Підтверджує', phrase: 'покупець підтверджує' },
  cancel: { chip: 'Просить скасувати', phrase: 'покупець просить скасувати' },
  question: { chip: 'Питає або просить змінити', phrase: 'покупець питає або просить змінити' },
} as const
export type ReplyKind = keyof typeof REPLY_KINDS

/**
 * label stands alone on a control, phrase fits inside a sentence, and hours is the length of the
 * wait: '3d' is 72. A rule may also have the delay 'custom', which has no entry here, so look that
 * one up only after checking for it.
 */
export const RULE_DELAYS = {
  now: { label: 'Одразу', phrase: 'одразу', hours: 0 },
  '1h': { label: 'Через 1 год', phrase: 'через годину', hours: 1 },
  '24h': { label: 'Через добу', phrase: 'через добу', hours: 24 },
  '3d': { label: 'На 3-й день', phrase: 'на 3-й день', hours: 72 },
} as const
export type FixedDelay = keyof typeof RULE_DELAYS

/**
 * field names the property of the action that holds its words; without it the action has none, as
 * with 'ttn' and 'cancel'.
 */
interface ActionKind {
  label: string
  field?: 'text' | 'title'
  placeholder?: string
}
export type ActionType = 'chat' | 'telegram' | 'push' | 'task' | 'ttn' | 'pay' | 'sms' | 'cancel'
export const RULE_ACTIONS: Record<ActionType, ActionKind> = {
  chat: { label: 'Написати покупцю в чат', field: 'text', placeholder: 'Текст покупцю' },
  telegram: { label: 'Написати мені в Telegram', field: 'text', placeholder: 'Текст для вас (необовʼязково)' },
  push: { label: 'Надіслати мені пуш на телефон', field: 'text', placeholder: 'Текст сповіщення (необовʼязково)' },
  task: { label: 'Поставити мені задачу', field: 'title', placeholder: 'Назва задачі' },
  ttn: { label: 'Створити ТТН' },
  pay: { label: 'Надіслати покупцю рахунок на оплату', field: 'text', placeholder: 'Текст покупцю з {посилання}' },
  sms: { label: 'Надіслати покупцю SMS / Viber', field: 'text', placeholder: 'Текст SMS покупцю' },
  cancel: { label: 'Скасувати замовлення' },
}

export const STILL_EVENTS: readonly RuleEvent[] = ['new', 'confirmed', 'paid']
/**
 * Read by isActionAllowed, as PAY_EVENTS is: 'confirmed' allows both a waybill and an invoice,
 * 'paid' only the waybill, 'new' only the invoice.
 */
export const TTN_EVENTS: readonly RuleEvent[] = ['confirmed', 'paid']
export const PAY_EVENTS: readonly RuleEvent[] = ['new', 'confirmed']
export const MOST_ACTIONS = 5
export const WORK_HOURS = { from: 9, to: 20 }
/** Of a message to the buyer that has no hours of its own: at night only an answer to what he has just done himself. */
export const waitsForDay = ({ event, delay }: Pick<AutomationRuleRecord, 'event' | 'delay'>) =>
  delay !== 'now' || !['new', 'paid', 'reply'].includes(event)
/**
 * Typed as plain strings because 'sms_ttn' is no ActionType.
 */
export const TO_BUYER: readonly string[] = ['chat', 'sms', 'sms_ttn', 'pay']

export const SMS_CHANNELS = { sms: 'SMS', viber_sms: 'Viber, не дійшло — SMS', viber_own: 'Viber з мого номера' }
export const PAYMENT_CONDITIONS = { cod: 'Накладений платіж', prepay: 'Передоплата' }
export const RATING_OPTIONS = { mid_high: 'Середній і високий', high: 'Лише високий' }
export const LOW_RATING_OPTIONS = { mid_low: 'Середній або низький', low: 'Низький' }
export const CARRIER_OPTIONS = { np: 'Нова Пошта', rozetka_delivery: 'ROZETKA Delivery', ukrposhta: 'Укрпошта' }
/** The carriers under the names that the rules keep; null: no rule can ask for it. */
export const RULE_CARRIERS: Readonly<Record<CarrierKey | 'other', keyof typeof CARRIER_OPTIONS | null>> = {
  nova_poshta: 'np',
  rozetka_delivery: 'rozetka_delivery',
  ukrposhta: 'ukrposhta',
  meest: null,
  other: null,
}
/**
 * satisfies makes the compiler demand a label for each market yet keeps the exact keys in the
 * type.
 */
export const MARKETPLACE_OPTIONS = {
  prom: 'Prom',
  rozetka: 'Розетка',
  kasta: 'Kasta',
  epicentr: 'Епіцентр',
} satisfies Record<MarketKey, string>
/**
 * Declared with string keys so that any marketplace name from a record can be looked up; satisfies
 * still checks that no connected channel lacks a label.
 */
export const RULE_MARKETPLACE_LABELS: Record<string, string> = {
  ...MARKETPLACE_OPTIONS,
  woocommerce: 'Сайт',
  magento: 'Magento',
  horoshop: 'Horoshop',
} satisfies Record<ConnectedKey, string>
export const WAYBILL_PAYERS = { recipient: 'Покупець', sender: 'Ви', sender_from: 'Ви — від суми' }
export const WAYBILL_WEIGHT_MODES = { fop_default: 'Як у ФОПі', fixed: 'Своя' }
export const WAYBILL_DECLARED_MODES = { order_sum: 'Сума замовлення', fixed: 'Своя' }
export const PAY_AMOUNTS = { rest: 'Залишок до оплати', percent: '% від суми', fixed: 'Фіксована' }
export const PAY_METHODS = { card: 'Карткою', iban: 'За IBAN (QR НБУ)' }

/**
 * The form stores null for a choice that was taken back and shows an absent field the same way, so
 * readers should treat both alike.
 */
export interface RatingFilter {
  buyer?: keyof typeof LOW_RATING_OPTIONS | null
  rating?: keyof typeof RATING_OPTIONS | null
  no_rating?: 'skip' | null
  carriers?: (keyof typeof CARRIER_OPTIONS)[] | null
}
export interface RuleConditions extends RatingFilter {
  marketplaces?: string[] | null
  shop_ids?: number[] | null
  min_sum?: Typed
  max_sum?: Typed
  payment?: keyof typeof PAYMENT_CONDITIONS | null
  no_ttn?: boolean
  reply?: ReplyKind | null
}
/**
 * All fields may be absent. WaybillOptionsBlock then shows 'recipient', 'fop_default' and
 * 'order_sum' without storing them.
 */
export interface WaybillOptions {
  payer?: keyof typeof WAYBILL_PAYERS
  payer_from?: Typed
  weight_mode?: keyof typeof WAYBILL_WEIGHT_MODES
  weight?: Typed
  places?: Typed
  declared?: keyof typeof WAYBILL_DECLARED_MODES
  declared_value?: Typed
  description?: string
}
/**
 * Waybill options lie directly on the action, beside its type, whereas a preset keeps them apart
 * under ttn.
 */
export interface RuleActionRecord extends WaybillOptions {
  type: ActionType
  text?: string
  title?: string
  priority?: 'low' | 'normal' | 'high'
  amount?: keyof typeof PAY_AMOUNTS
  value?: Typed
  method?: keyof typeof PAY_METHODS
  channel?: keyof typeof SMS_CHANNELS
}
export interface AutomationRuleRecord {
  id?: number
  name: string
  event: RuleEvent
  enabled: boolean
  conditions: RuleConditions
  actions: RuleActionRecord[]
  delay: FixedDelay | 'custom'
  delay_hours?: number | null
  still?: boolean
  work_hours?: boolean
  work_from?: number | null
  work_to?: number | null
  fired_7d?: number
}
export interface RulePreview {
  order?: { marketplace: string; id: string; price: number }
  matches?: boolean
  why_not?: string | null
  message?: string
  actions?: { text?: string }[]
}

/**
 * missingText looks for exactly this spelling, braces included.
 */
export const PAY_LINK = '{посилання}'
export const NO_PAY_LINK = 'У тексті рахунку має бути {посилання} — інакше покупцю нічим платити.'
/**
 * Contains the link, so an invoice with this text passes missingText.
 */
export const DEFAULT_PAY_TEXT =
  '{імʼя}, для підтвердження замовлення #{номер} оплатіть, будь ласка, {до_оплати} грн за посиланням:\n{посилання}'

export function isActionAllowed(
  type: ActionType,
  { event, conditions }: Pick<AutomationRuleRecord, 'event' | 'conditions'>,
) {
  // Each of these three types is settled by its own line and never reaches the last one. A waybill
  // on 'new' is refused, for example.
  if (type === 'ttn') return TTN_EVENTS.includes(event)
  if (type === 'pay') return PAY_EVENTS.includes(event)
  // The event alone is not enough: the rule must also be limited to replies that ask to cancel.
  // Changing that condition can therefore make an action that was allowed invalid.
  if (type === 'cancel') return event === 'reply' && conditions.reply === 'cancel'
  // Of the remaining types only 'chat' on 'reply' is refused; 'sms' on 'reply' is allowed.
  return type !== 'chat' || event !== 'reply'
}

/** Which text keeps the rule from being saved; nothing when none does. */
export function missingText(actions: readonly RuleActionRecord[]): string | null {
  // Checked first, so when an invoice lacks its link and a message is empty too, the link is
  // reported. An invoice with no text at all is caught here as well, as undefined has no link
  // either.
  if (actions.some(({ type, text }) => type === 'pay' && !text?.includes(PAY_LINK))) return NO_PAY_LINK
  // Spaces alone count as no text. The actions for the owner, such as 'telegram' and 'push', are
  // not checked, since their text is optional.
  if (actions.some(({ type, text }) => (type === 'chat' || type === 'sms') && !text?.trim()))
    return 'Напишіть текст повідомлення покупцю — без нього правило не увімкнути.'
  return null
}

/**
 * An event that the table does not know is shown under its raw key rather than as nothing.
 */
export const eventLabel = (event: string): string => RULE_EVENTS[event as RuleEvent] ?? event
/**
 * A name of spaces counts as none: with the event 'paid' the rule is called "Коли оплачено".
 */
export const ruleName = ({ name, event }: AutomationRuleRecord) => name.trim() || `Коли ${eventLabel(event)}`

export function actionText(action: RuleActionRecord): string {
  // Says where the words are: title for 'task', text for 'chat'. The ?. lets a type unknown to the
  // table, which a stored record could hold, end as an empty text instead of an error.
  const field = RULE_ACTIONS[action.type]?.field
  return (field && action[field]) ?? ''
}

const VARIABLES = ['імʼя', 'номер', 'ТТН', 'сума', 'майданчик', 'чек', 'до_оплати', 'посилання', 'відповідь', 'товар']
/**
 * Gives each known name a value, so that fillVariables replaces its token and leaves only those
 * with unknown names. It knows 'відгук' besides VARIABLES, so that one counts as fillable although
 * it is not among the names passed to spelling.
 */
const NONE_KNOWN = Object.fromEntries([...VARIABLES, 'відгук'].map((name) => [name, '']))

/** Chats and the Viber texts have names of their own: people copy a text that has proved itself. */
export const spelledVariables = spelling(VARIABLES, [
  ['name', 'імʼя'],
  ['customer', 'імʼя'],
  ['order_number', 'номер'],
  ['ttn', 'ТТН'],
])

/** A variable without a value stays as it was typed. */
export const fillVariables = (text: string | undefined, values: Readonly<Record<string, string>>): string =>
  (text ?? '').replace(/\{([^{}]+)\}/g, (token, name) =>
    Object.hasOwn(values, name) ? (values[name] ?? token) : token,
  )

/** What a text to a buyer names though nothing will ever fill it in: only an invoice has a link for paying. */
export function unfillable({ type, text }: { type: string; text?: string }): string | undefined {
  // Only the texts that go to a buyer are judged; for other types the answer is undefined whatever
  // they contain.
  if (type !== 'chat' && type !== 'sms' && type !== 'pay') return undefined
  // Without the link among the known names, {посилання} survives the filling in a chat or SMS.
  const { посилання: _, ...ofMessage } = NONE_KNOWN
  // Whatever gapIn still finds after the filling has no value to come. "Оплата: {посилання}" keeps
  // its token for 'chat' but loses it for 'pay', where the full set of names is used.
  return gapIn(fillVariables(text, type === 'pay' ? NONE_KNOWN : ofMessage))?.[0]
}
