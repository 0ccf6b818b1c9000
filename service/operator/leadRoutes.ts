import { isConverted, type LeadLists, type SignupLeadRecord } from '@/operator/panelRecords'
import { addDays, kyivDay, kyivHour, timeBefore } from '../core/days'
import type { Common } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { Collection, Doc } from '../core/store'
import { type Account, audit, keyOf, newestFirst, OPERATOR, openKey, ownersOf, topicLabel } from './operatorFacts'
import { sourceOf, visitsOf } from './userFigures'

const NEWCOMER_DAYS = 30

const lastDigits = (phone: string | null) => phone?.replace(/\D/g, '').slice(-9) ?? ''
/** Whoever had an account before he wrote is a customer that waits for his call. */
function accountSince(common: Common, { phone, created_at }: { phone: string; created_at: string }) {
  const digits = lastDigits(phone)
  if (digits.length < 9) return undefined
  return common.account.all().find((one) => lastDigits(one.phone) === digits && one.created_at > created_at)
}

const personOf = (account: Account) => ({
  name: account.full_name || account.email,
  phone: account.phone,
  email: account.email,
  source: sourceOf(account),
  account_id: account.id,
})

const [MORNING, EVENING] = [9, 18]
/** A request out of the settings names its day in words: by the evening of today, or tomorrow morning. */
function wantedCall(topic: string, created_at: string): string {
  const day = kyivDay(created_at)
  const evening = kyivHour(day, EVENING)
  if (topic.endsWith('сьогодні') && created_at < evening) return evening
  return /(сьогодні|завтра)$/.test(topic) ? kyivHour(addDays(day, 1), MORNING) : created_at
}

function callbacksOf({ common, storeOf }: RouteCall): SignupLeadRecord[] {
  const booked = common.account.all().flatMap((account) =>
    storeOf(account.owner)
      .assistantCallback.where('user_id', account.id)
      .map(({ id, user_id: _, topic, ...call }) => ({
        ...personOf(account),
        ...call,
        id: keyOf(account.owner, id),
        message: topicLabel(topic),
      })),
  )
  const asked = common.callbackRequest.all().map(({ user_id, topic, ...request }) => ({
    ...request,
    account_id: user_id,
    message: topic,
    source: 'налаштування',
    call_at: wantedCall(topic, request.created_at),
  }))
  return [...booked, ...asked]
}

/** One whom the operator has already worked on stays in the list when they come back to life. */
function stuckLeadOf({ storeOf, now }: RouteCall, owner: Account): SignupLeadRecord[] {
  const isNewcomer = owner.created_at > timeBefore(now, NEWCOMER_DAYS) && owner.created_at < timeBefore(now, 1)
  if (!isNewcomer || owner.is_internal || owner.is_superadmin) return []
  const store = storeOf(owner.id)
  const hasShop = store.shop.all().length > 0
  const isStuck = !hasShop || (visitsOf(store, owner)[0]?.last_seen_at ?? owner.created_at) < timeBefore(now, 2)
  const marks = store.stuckLead.get('current')
  if (!isStuck && !marks) return []
  const problem = hasShop ? 'Магазин підключено, але візитів немає' : 'Магазин не підключено'
  return [
    {
      ...personOf(owner),
      ...marks,
      id: owner.id,
      created_at: owner.created_at,
      message: isStuck ? problem : '',
      alive: !isStuck,
    },
  ]
}

const todo = (leads: SignupLeadRecord[]) => leads.filter((lead) => !lead.called_at && !isConverted(lead)).length

type Marks = Pick<SignupLeadRecord, 'called_at' | 'admin_note'>
function mark<T extends Doc>(leads: Collection<T>, id: T['id'], marks: Marks) {
  leads.put({ ...(leads.get(id) ?? refuse(404, 'Ліда не знайдено')), ...marks })
}

function markLead(call: RouteCall, marks: Marks) {
  const { common, params } = call
  const id = Number(params.id)
  if (params.kind === 'contact') return mark(common.contactLead, id, marks)
  if (params.kind === 'signup') return mark(common.signupLead, id, marks)
  if (params.kind === 'callback' && Number.isInteger(id)) return mark(common.callbackRequest, id, marks)
  const { store, id: ownId } = openKey(call)
  if (params.kind === 'callback') return mark(store.assistantCallback, ownId, marks)
  if (params.kind !== 'stuck') refuse(404, 'Ліда не знайдено')
  store.stuckLead.put({ ...store.stuckLead.get('current'), ...marks, id: 'current' })
}

const CHANGE = { admin_note: field.exact(2_000).optional(), called: field.flag().optional() }

export default [
  route('GET /api/admin/signup-leads', OPERATOR, (call): LeadLists => {
    const { common } = call
    const callback = newestFirst(callbacksOf(call))
    const stuck = newestFirst(ownersOf(common).flatMap((owner) => stuckLeadOf(call, owner)))
    const contact = newestFirst(common.contactLead.all()).map((lead) => ({
      ...lead,
      user_id: accountSince(common, lead)?.id,
    }))
    const leads = newestFirst(common.signupLead.all())
    return {
      callback,
      stuck,
      contact,
      leads,
      todo_callback: todo(callback),
      todo_stuck: todo(stuck),
      todo_contact: todo(contact),
      todo_signup: todo(leads),
    }
  }),

  route('PATCH /api/admin/leads/:kind/:id', { ...OPERATOR, body: CHANGE }, (call) => {
    const { admin_note, called } = call.body
    if (admin_note !== undefined) markLead(call, { admin_note })
    if (called !== undefined) markLead(call, { called_at: called ? call.at : null })
    audit(call, called === undefined ? 'змінив замітку ліда' : called ? 'подзвонив ліду' : 'зняв позначку дзвінка')
  }),
]
