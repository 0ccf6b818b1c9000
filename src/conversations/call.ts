/*
 * Defines the shapes of call data and the pure helpers that turn them into what the screens show:
 * labels, phone numbers, times and durations. The phone helpers build on each other: phoneLabel
 * falls back to dialledPhone, which also gives orderPrefillFromCall the number for a new order.
 * That function merges the known customer with what the analysis heard in the talk. The rules for
 * cleaning and accepting a typed number are here too. Nothing here keeps state, so a result
 * depends on the arguments alone.
 */
import { formatDayTime } from '@/core/time'

/**
 * Every field may be missing or null, so readers of an order have to supply their own fallback.
 */
interface HeardOrder {
  customer_name?: string | null
  phone?: string | null
  city?: string | null
  /** A branch of Nova Poshta: its number, or words. */
  np_branch?: string | null
  items?: { name: string; qty: number }[] | null
  payment?: string | null
}
export interface CallAiAnalysis {
  intent: string
  summary: string
  order: HeardOrder | null
  next_action: string | null
  transcript: { role: string; text: string }[]
}
export const NO_TELEPHONY_TEXT = 'Телефонію не підключено (Binotel, Viber-телефонія E-chat або Stream Telecom)'
export const MANAGER_ROLE = 'Менеджер'

/** One call, of whichever provider. */
export interface CallRecord {
  id: number
  general_call_id: string
  direction: 'in' | 'out'
  disposition: string
  /** Seconds of talk. */
  billsec: number
  missed: boolean
  started_at: string
  phone: string
  /** Digits with the country's code, without "+". */
  phone_normalized: string
  customer: { id: number; name: string; total_orders: number; total_spent_uah: number | null } | null
  manager: string | null
  internal_number: string | null
  /** What the provider calls that manager. */
  employee: string | null
  pbx_number: string | null
  shop_id: number
  /** "stream", "echat"; anything else is Binotel. */
  provider: string
  ai: CallAiAnalysis | null
  /** 0: no analysis is offered. */
  ai_price: number
}
export interface LiveCallRecord extends CallRecord {
  status: 'ringing' | 'answered'
  orders: { id: string; marketplace: string; date: string; price: number | null }[]
}

/**
 * The constant tuple is also the source of CallKind, so a kind added here widens the type with it.
 */
export const CALL_KINDS = ['all', 'in', 'out', 'missed', 'unreturned'] as const
export type CallKind = (typeof CALL_KINDS)[number]

export interface CallsPage {
  connected: boolean
  total: number
  items: CallRecord[]
  unreturned_7d: number
}
export interface ManagerCalls {
  /** Empty for the calls that nobody took. */
  key: string
  name: string
  internal_number: string | null
  calls: number
  answered: number
  missed: number
  talk_sec: number
  avg_talk_sec: number
  conversions: number
}
export interface CallsAnalyticsRecord {
  connected: boolean
  total: number
  incoming: number
  outgoing: number
  missed: number
  missed_pct: number
  unreturned: number
  callback_median_min: number | null
  callbacks: number
  avg_wait_sec: number | null
  avg_talk_sec: number | null
  conversion: { pct: number; converted: number; answered_in: number; revenue: number | null; orders: number }
  /** By Kyiv's clock. */
  hours: { h: number; incoming: number; missed: number }[]
  managers: ManagerCalls[]
}
export interface ClickToCallAnswer {
  via_browser: boolean
  provider: string
  internal_number: string
}

/**
 * Either sign is enough: a call with 12 seconds of talk counts as answered whatever its
 * disposition, and so does "ANSWER" with 0 seconds.
 */
export const isAnswered = ({ disposition, billsec }: Pick<CallRecord, 'disposition' | 'billsec'>) =>
  disposition === 'ANSWER' || billsec > 0

export const providerName = (provider: string) =>
  provider === 'stream' ? 'Stream Telecom' : provider === 'echat' ? 'E-chat' : 'Binotel'

type WithPhone = Pick<CallRecord, 'phone' | 'phone_normalized'>
/** What is dialled to call back; empty for a hidden number. */
export const dialledPhone = ({ phone, phone_normalized }: WithPhone) =>
  phone_normalized ? `+${phone_normalized}` : phone || ''
/**
 * Prefers the number as the provider wrote it, then the normalized one with "+"; a hidden number
 * has neither and shows a dash.
 */
export const phoneLabel = (call: WithPhone) => call.phone || dialledPhone(call) || '—'

/**
 * The manager's name wins, then the provider's name for the employee, then the bare extension.
 * With none of them the result is an empty string, and the caller decides whether to show a dash.
 */
export function managerLabel({ manager, employee, internal_number }: CallRecord): string {
  if (manager) return internal_number ? `${manager} (${internal_number})` : manager
  return employee || (internal_number ? `вн. ${internal_number}` : '')
}

export const formatCallTime = (text: string | null) => formatDayTime(text) || '—'
/**
 * Null means there is nothing to measure and gives a dash, while 0 gives "0 хв". From an hour up
 * the rest is split off: 135 becomes "2 год 15 хв".
 */
export function formatMinutes(minutes: number | null): string {
  if (minutes === null) return '—'
  return minutes < 60 ? `${minutes} хв` : `${Math.floor(minutes / 60)} год ${minutes % 60} хв`
}

/**
 * Falsy parts are dropped before joining, so callers can write "value && text" and never get a
 * doubled separator.
 */
const joined = (parts: (string | false | null | undefined)[], by: string) => parts.filter(Boolean).join(by)
const itemsText = ({ items }: HeardOrder, by: string) =>
  (items ?? []).map(({ name, qty }) => `${name} × ${qty}`).join(by)

export const heardOrderText = (order: HeardOrder) =>
  joined(
    [
      order.customer_name,
      order.city,
      order.np_branch && `НП ${order.np_branch}`,
      itemsText(order, ', '),
      order.payment,
    ],
    ' · ',
  )

/** What the form of a new order begins with. */
export function orderPrefillFromCall(call: WithPhone & Pick<CallRecord, 'customer' | 'ai'>) {
  const phone = dialledPhone(call)
  const order = call.ai?.order
  // Without a heard order the address, items and note are left out altogether, so the form must
  // cope with their absence.
  if (!order) return { name: call.customer?.name ?? '', phone }

  // A number said in the national form gets the country's code: 0501112233 becomes 380501112233.
  // Other forms stay as heard.
  const heardPhone = order.phone?.startsWith('0') ? `38${order.phone}` : order.phone
  // The "+" is stripped before comparing, since the heard number has none added yet. Both numbers
  // must exist: with a hidden caller the heard one goes into the phone field below and needs no
  // note.
  const isOtherPhone = Boolean(heardPhone && phone) && heardPhone !== phone.replace(/\D/g, '')
  // A bare number such as "12" becomes "відділення №12"; words are kept as they were heard. A
  // missing branch fails the test and is later dropped by joined.
  const branch = /^\d+$/.test(order.np_branch ?? '') ? `відділення №${order.np_branch}` : order.np_branch
  const notes = [
    itemsText(order, '; '),
    order.payment && `оплата: ${order.payment}`,
    isOtherPhone && `тел. з розмови: +${heardPhone}`,
    call.ai?.next_action,
  ]
  // What is already known goes before what was heard: the customer's saved name and the number of
  // the line win, and the heard ones fill the gaps.
  return {
    name: call.customer?.name || order.customer_name || '',
    phone: phone || (heardPhone ? `+${heardPhone}` : ''),
    address: joined([order.city, branch], ', '),
    items: order.items ?? [],
    note: joined(notes, ' · '),
  }
}

export const DIAL_KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '*', '0', '#'] as const

const LONGEST_DIALLED = 16
/** What the dial pad keeps of a typed or pasted number. */
export const dialledText = (typed: string) => typed.replace(/[^\d+*#]/g, '').slice(0, LONGEST_DIALLED)
/**
 * Counts digits alone, so "+380501112233" passes with 12, while the "+", "*" and "#" that
 * dialledText keeps do not add to the length.
 */
export const canDial = (text: string) => /^\d{10,12}$/.test(text.replace(/\D/g, ''))

/** Who is at the other end of a SIP call. */
export const remoteParty = (user = '', displayName = '') => ({
  phone: /^\d{9,15}$/.test(user) ? `+${user}` : user,
  name: displayName && displayName !== user ? displayName : '',
})
/**
 * Minutes are not carried into hours: 65 gives "1:05" and 3600 gives "60:00".
 */
export const formatMmSs = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
