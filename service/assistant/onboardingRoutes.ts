import { CALLBACK_WHEN_OPTIONS, type OnboardingState, SETUP_STEP_KEYS } from '@/assistant/onboarding'
import { hasRight } from '@/core/access'
import { normalizePhoneUa } from '@/core/format'
import { DAY, HOUR, kyivClock, kyivDay, shownDay } from '../core/days'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { KEY, refusalOf } from '../shops/keyChecks'
import { assistedOf, changeAssisted } from './assistantFacts'
import { hasScenario, shopRecordsOf, stepsOf } from './steps'

const MOST_EVENTS = 5_000

const callLabel = (time: string, now: Date) =>
  `${kyivDay(time) === kyivDay(now) ? 'сьогодні' : shownDay(time).slice(0, 5)} о ${kyivClock(time)} за Києвом`

/** A member learns no figure of a closed section or of another ФОП. */
function shownTo<T extends { shop_id: number }>(
  { user, isShopShown }: RouteCall,
  section: 'orders' | 'stock',
  rows: readonly T[],
): readonly T[] {
  if (!user.is_sub) return rows
  return hasRight(user, section) ? rows.filter(({ shop_id }) => isShopShown(shop_id)) : []
}

function stateOf(call: RouteCall): OnboardingState {
  const { store, user, now } = call
  const assisted = assistedOf(call)
  const { eligible, answers, tour, seen, hidden, has_app_ios } = assisted
  const shops = shopRecordsOf(store)
  const steps = stepsOf(shops, assisted, hasScenario(store))
  const [booked] = store.assistantCallback.where('user_id', user.id).toSorted((one, other) => other.id - one.id)
  const isAhead = booked && Date.parse(booked.call_at) + HOUR > now.getTime()
  return {
    eligible,
    current: (eligible && steps.find(({ done, skipped }) => !done && !skipped)?.id) || null,
    steps,
    has: {
      shop: shops.length > 0,
      prom: shops.some((shop) => shop.has_prom),
      rozetka: shops.some((shop) => shop.has_rozetka),
    },
    context: {
      name: user.full_name?.split(' ')[0],
      phone: user.phone ?? '',
      signup_seller: user.signup_seller,
      orders: shownTo(call, 'orders', store.order.all()).length,
      // Several marketplaces sell the same goods.
      products: new Set(shownTo(call, 'stock', store.listing.all()).map(({ sku }) => sku)).size,
      has_app_ios,
    },
    answers,
    tour,
    seen,
    hidden,
    callback: isAhead ? { label: callLabel(booked.call_at, now) } : null,
  }
}

const CHANGE = {
  answer: field
    .object({
      mode: field.oneOf(['setup', 'tour']).optional(),
      has_shop: field.oneOf(['prom', 'rozetka', 'both', 'other', 'none', 'want']).optional(),
    })
    .optional(),
  tour: field.oneOf(['done', 'later']).optional(),
  skip: field.oneOf(SETUP_STEP_KEYS).optional(),
  seen: field.oneOf(['wow', 'blymash_intro']).optional(),
  hidden: field.flag().optional(),
}
const CALLBACK = {
  phone: field.filled(40),
  when: field.oneOf(CALLBACK_WHEN_OPTIONS.map(([key]) => key)),
  topic: field.cut(60),
  at: field.time().optional(),
}

const withOne = (list: string[], one: string | undefined) => (one && !list.includes(one) ? [...list, one] : list)

export default [
  route('GET /api/onboarding/state', { right: 'member' }, stateOf),

  route('POST /api/onboarding/state', { right: 'member', body: CHANGE }, (call) => {
    const { answer, tour, skip, seen, hidden } = call.body
    const before = assistedOf(call)
    changeAssisted(call, {
      answers: { ...before.answers, ...answer },
      tour: before.tour === 'done' ? 'done' : (tour ?? before.tour),
      skipped: withOne(before.skipped, skip),
      seen: withOne(before.seen, seen),
      hidden: hidden ?? before.hidden,
    })
    return stateOf(call)
  }),

  route(
    'POST /api/onboarding/event',
    { right: 'member', body: { step: field.cut(60), action: field.cut(200), device: field.cut(20) } },
    ({ store, user, session, body, at }) => {
      if (session.acting_operator) return
      const id = store.assistantEvent.nextId()
      store.assistantEvent.put({ id, user_id: user.id, created_at: at, ...body })
      store.assistantEvent.remove(id - MOST_EVENTS)
    },
  ),

  route('POST /api/onboarding/callback', { right: 'member', body: CALLBACK }, ({ store, user, body, now, at }) => {
    const digits = body.phone.replace(/\D/g, '')
    if (digits.length < 10 || digits.length > 15) refuse(422, 'Перевірте номер телефону')
    const time = body.when === 'at' ? Date.parse(body.at ?? '') : now.getTime() + (Number(body.when) || 0) * 60_000
    if (!(time >= now.getTime() - 60_000)) refuse(422, 'Цей час уже минув — оберіть пізніший')
    if (time > now.getTime() + 30 * DAY) refuse(422, 'Оберіть час у межах найближчих 30 днів')
    const call_at = new Date(time).toISOString()
    const phone = normalizePhoneUa(body.phone) || body.phone
    store.assistantCallback.put({
      id: store.assistantCallback.nextId(),
      user_id: user.id,
      created_at: at,
      phone,
      topic: body.topic || 'other',
      call_at,
    })
    const when = body.when === 'now' ? 'за кілька хвилин' : callLabel(call_at, now)
    return { text: `Домовились! Наш спеціаліст подзвонить ${when} на ${phone} і все налаштує разом з вами.` }
  }),

  route('POST /api/onboarding/app-seen', { right: 'member', body: { platform: field.cut(20) } }, (call) => {
    changeAssisted(call, call.body.platform === 'ios' ? { has_app_ios: true } : { has_app_android: true })
  }),

  route('POST /api/onboarding/check-prom', { right: 'member', body: { token: KEY } }, ({ body }) => {
    const message = refusalOf('prom_api_token', body.token)
    return playedAnswer(message ? { ok: false, message } : { ok: true, message: 'Токен працює' }, body)
  }),
]
