import {
  CALL_KINDS,
  type CallKind,
  type CallRecord,
  type CallsAnalyticsRecord,
  type CallsPage,
  type ClickToCallAnswer,
  providerName,
} from '@/conversations/call'
import { hasRight, hiddenFieldsOf, mayUseShop } from '@/core/access'
import { normalizePhoneUa } from '@/core/format'
import { matches, typedNumber } from '@/core/search'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { saveMadeFile, storedFile } from '../core/files'
import { type RouteCall, refuse, route } from '../core/route'
import { buyerFigures, seenOrdersOf } from '../orders/orderIndex'
import { analyseCall, isWorthAnalysing } from './callAi'
import { analyticsOf } from './callAnalytics'
import { type CallFacts, isMissed, isUnreturned, liveCalls, liveCallsOf, startCall, talkSeconds } from './callFacts'
import { callRecord, liveCallRecord, managerName } from './callViews'
import { recordingBytes } from './recording'
import { canRingBrowser } from './softphoneLines'
import { connectedPbxs } from './telephonyFacts'

const KINDS: Record<CallKind, (call: CallFacts) => boolean> = {
  all: () => true,
  in: ({ direction }) => direction === 'in',
  out: ({ direction }) => direction === 'out',
  missed: isMissed,
  unreturned: isUnreturned,
}

const usablePbxs = ({ store, user }: RouteCall) =>
  connectedPbxs(store).filter(({ shop_id }) => mayUseShop(user, shop_id))
const isConnected = (asking: RouteCall) => usablePbxs(asking).length > 0

const overNewestFirst = (calls: readonly CallFacts[]) =>
  calls.filter(({ ended_at }) => ended_at).sort((one, other) => other.started_at.localeCompare(one.started_at))
const journalSince = ({ store, isShopShown }: RouteCall, since: string) =>
  overNewestFirst(store.call.all().filter(({ shop_id, started_at }) => started_at >= since && isShopShown(shop_id)))

/** Without what this person must not see of the buyer. */
function shownTo<Call extends CallRecord>({ store, user }: RouteCall, call: Call): Call {
  if (!call.customer) return call
  const { orders, spent } = buyerFigures(seenOrdersOf(store, user, call.customer.id))
  const total_spent_uah = hiddenFieldsOf(user).has('ltv') ? null : spent
  return { ...call, customer: { ...call.customer, total_orders: orders, total_spent_uah } }
}

function askedCall({ store, params, user }: RouteCall) {
  const call = store.call.get(Number(params.id))
  return call && mayUseShop(user, call.shop_id) ? call : refuse(404, 'Дзвінок не знайдено')
}

function isFound({ phone_normalized, customer, manager, internal_number }: CallRecord, typed: string) {
  return matches(typedNumber(typed) || typed, phone_normalized, customer?.name, manager, internal_number)
}

const HISTORY = {
  kind: field.oneOf(CALL_KINDS).default('all'),
  sort: field.oneOf(['asc', 'desc']).default('desc'),
  limit: field.whole(1, 200).default(50),
  offset: field.whole(0, 1_000_000).default(0),
  q: field.cut(100),
  since: field.time().optional(),
  days: field.whole(1, 366).default(7),
}
const CLICK_TO_CALL = {
  phone: field.text(40),
  shop_id: field.maybe(field.id()),
  via_browser: field.flag().default(false),
}

export default [
  route('GET /api/binotel/history', { right: 'calls', query: HISTORY }, (asking): CallsPage => {
    const { kind, sort, limit, offset, q, since, days } = asking.query
    const found = journalSince(asking, since ?? timeBefore(asking.now, days))
      .filter(KINDS[kind])
      .map((call) => shownTo(asking, callRecord(asking.store, call)))
      .filter((call) => isFound(call, q))
    return {
      connected: isConnected(asking),
      total: found.length,
      items: (sort === 'asc' ? found.reverse() : found).slice(offset, offset + limit),
      unreturned_7d: journalSince(asking, timeBefore(asking.now, 7)).filter(isUnreturned).length,
    }
  }),
  route(
    'GET /api/binotel/analytics',
    { right: 'calls', query: { days: field.whole(1, 366).default(30) } },
    (asking): CallsAnalyticsRecord => {
      const { store, now, query, user, isShopShown } = asking
      const figures = analyticsOf(store, journalSince(asking, timeBefore(now, query.days)), isShopShown)
      const revenue = hiddenFieldsOf(user).has('revenue') ? null : figures.conversion.revenue
      return { ...figures, connected: isConnected(asking), conversion: { ...figures.conversion, revenue } }
    },
  ),
  /** Every order's card asks: a member without the section simply has no calls. */
  route('GET /api/binotel/calls', { right: 'member', query: { phone: field.cut(40) } }, (asking) => {
    const { store, user, query } = asking
    const phone = normalizePhoneUa(query.phone)
    const calls = phone && hasRight(user, 'calls') ? store.call.where('phone', phone) : []
    const own = overNewestFirst(calls.filter(({ shop_id }) => mayUseShop(user, shop_id)))
    return { connected: isConnected(asking), items: own.map((call) => shownTo(asking, callRecord(store, call))) }
  }),
  route('GET /api/binotel/live', { right: 'calls' }, (asking) => {
    const isOwn = (shop: number) => mayUseShop(asking.user, shop)
    const calls = liveCallsOf(asking.store, asking.user.id).filter(({ shop_id }) => isOwn(shop_id))
    return { items: calls.map((call) => shownTo(asking, liveCallRecord(asking.store, call, isOwn))) }
  }),

  route('GET /api/binotel/calls/:id/record', { right: 'calls' }, (asking) => {
    const { store, at } = asking
    const call = askedCall(asking)
    const seconds = talkSeconds(call) || refuse(404, 'Запису немає')
    // A player sends no headers: like a provider's link, the address itself is the key.
    const make = () =>
      saveMadeFile(
        store,
        { name: `call-${call.id}.wav`, type: 'audio/wav', bytes: recordingBytes(seconds) },
        'public',
        at,
      )
    const file = storedFile(store, call.recording ?? '') ?? make()
    store.call.put({ ...call, recording: file.id })
    return { url: file.url }
  }),
  route('POST /api/binotel/calls/:id/ai', { right: 'calls' }, (asking) => {
    const call = askedCall(asking)
    if (!isWorthAnalysing(talkSeconds(call))) refuse(409, 'Розмови до 15 с і довші за 15 хв не розбираємо')
    return { ai: call.ai ?? analyseCall(asking.store, call, asking.at) }
  }),

  route(
    'POST /api/binotel/click-to-call',
    { right: ['calls', 'orders', 'customers', 'tasks'], body: CLICK_TO_CALL },
    (asking): ClickToCallAnswer => {
      const { store, body, user, session, at } = asking
      const phone = normalizePhoneUa(body.phone) || refuse(400, 'Некоректний номер телефону')
      // Two who go through the same missed calls would ring the buyer one after the other.
      const busy = liveCalls(store).find((call) => call.phone === phone && call.user !== null)
      if (busy) refuse(409, `${managerName(store, busy)} вже на лінії з цим номером`)
      const usable = usablePbxs(asking)
      const handset = store.softphone.get(user.id)
      const echat = usable.find(({ provider, shop_id }) => provider === 'echat' && shop_id === handset?.shop_id)
      if (body.via_browser && handset && echat && canRingBrowser(session.account, handset.extension)) {
        startCall(store, echat, { direction: 'out', phone, extension: handset.extension }, at)
        return { via_browser: true, provider: 'echat', internal_number: handset.extension }
      }
      const withLine = usable.filter(({ user_ext }) => user_ext[user.id])
      const pbx = withLine.find(({ shop_id }) => shop_id === (body.shop_id ?? asking.shopId)) ?? withLine[0]
      const extension = pbx?.user_ext[user.id]
      if (!usable[0]) return refuse(409, 'Телефонію не підключено')
      if (!pbx || !extension) {
        if (!hasRight(user, 'settings')) refuse(409, 'Попросіть власника призначити вам внутрішній номер')
        return refuse(409, `Вкажіть свій внутрішній номер: Налаштування → ФОПи → ${providerName(usable[0].provider)}`)
      }
      startCall(store, pbx, { direction: 'out', phone, extension, answersAfter: 6, talksFor: 24 }, at)
      return { via_browser: false, provider: pbx.provider, internal_number: extension }
    },
  ),
]
