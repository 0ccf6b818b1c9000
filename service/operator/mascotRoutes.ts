import { ONBOARDING_STEP_TITLES } from '@/assistant/onboarding'
import { matches } from '@/core/search'
import {
  type AssistantAccountRecord,
  type AssistantChats,
  type AssistantFunnel,
  type AssistantUserRecord,
  LONGEST_SAYING,
} from '@/operator/mascotRecords'
import { type AssistantTalkFacts, assistedOf } from '../assistant/assistantFacts'
import { hasScenario, shopRecordsOf, stepsOf } from '../assistant/steps'
import { tipsOf } from '../assistant/tips'
import { shownDay, timeBefore } from '../core/days'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { visibleRows } from '../stock/stockFacts'
import { type Account, askedAccount, audit, callAs, newestFirst, OPERATOR, topicLabel } from './operatorFacts'

const PERIOD = { days: field.whole(1, 3_650).default(30) }
const SEARCH = { ...PERIOD, status: field.oneOf(['fallback', 'escalate']).optional(), q: field.cut(200) }
const SAYING = { user_id: field.id(), text: field.filled(LONGEST_SAYING), mode: field.oneOf(['bubble', 'chat']) }

/** All that the assistant knows of one person. */
function dossierOf(call: RouteCall, account: Account, since = '') {
  const own = callAs(call, account)
  const { store } = own
  const assisted = assistedOf(own)
  const steps = stepsOf(shopRecordsOf(store), assisted, hasScenario(store))
  const recent = <T extends { created_at: string }>(list: readonly T[]) =>
    newestFirst(list.filter(({ created_at }) => created_at >= since))
  const talks = recent(store.assistantTalk.where('user_id', account.id))
  return {
    person: { user_id: account.id, name: account.full_name ?? '', email: account.email },
    assisted,
    steps,
    talks,
    current: (assisted.eligible && steps.find(({ done, skipped }) => !done && !skipped)?.id) || null,
    questions: talks.filter(({ followup }) => !followup),
    events: recent(store.assistantEvent.where('user_id', account.id)),
    callbacks: recent(store.assistantCallback.where('user_id', account.id)),
  }
}

/** Of everybody whom the assistant has met. */
function dossiersOf(call: RouteCall<unknown, { days: number }>) {
  const since = timeBefore(call.now, call.query.days)
  const hasMet = ({ id, owner }: Account) =>
    call.storeOf(owner).assisted.get(id) ?? call.storeOf(owner).assistantTalk.find('user_id', id)
  return {
    since,
    dossiers: call.common.account
      .all()
      .filter(hasMet)
      .map((account) => dossierOf(call, account, since)),
  }
}

/** A late answer does not ask its question a second time. */
function entryOf({ followup, is_file: _, ...talk }: AssistantTalkFacts) {
  if (!followup) return talk
  return { ...talk, question: '', tools: JSON.stringify({ kind: followup.kind === 'answer' ? 'late' : followup.kind }) }
}
const hasOutcome = (status: string) => (talk: { status: string }) => talk.status.startsWith(status)
const countOf = <T>(list: readonly T[], fits: (one: T) => unknown) => list.filter(fits).length

export default [
  route('GET /api/onboarding/admin/chats', { ...OPERATOR, query: SEARCH }, (call): AssistantChats => {
    const { dossiers } = dossiersOf(call)
    const { status = '', q } = call.query
    const questions = dossiers.flatMap((one) => one.questions)
    // Whole conversations: whoever answers in one must see the answer there.
    const entries = dossiers
      .filter(({ talks }) => talks.some(hasOutcome(status)))
      .filter(({ talks }) => talks.some(({ question, answer }) => matches(q, question, answer)))
      .flatMap(({ person, talks }) => talks.map((talk) => ({ ...entryOf(talk), ...person })))
    return {
      total: questions.length,
      users: countOf(dossiers, (one) => one.questions.length),
      by_status: {
        fallback: countOf(questions, hasOutcome('fallback')),
        escalate: countOf(questions, hasOutcome('escalate')),
      },
      items: newestFirst(entries),
    }
  }),

  route('GET /api/onboarding/admin/accounts', { ...OPERATOR, query: PERIOD }, (call) => {
    const { since, dossiers } = dossiersOf(call)
    const items = dossiers.map(
      ({ person, assisted, steps, current, talks, questions, events, callbacks }): AssistantAccountRecord => ({
        ...person,
        current,
        eligible: assisted.eligible,
        done: countOf(steps, ({ done }) => done),
        skipped: countOf(steps, ({ skipped }) => skipped),
        tour: assisted.tour ?? '',
        questions: questions.length,
        events: events.length,
        callback: callbacks.length > 0,
        hidden: assisted.hidden,
        last_at: newestFirst([assisted, ...talks, ...events, ...callbacks])[0]?.created_at ?? '',
      }),
    )
    return {
      items: items
        .filter(({ last_at }) => last_at >= since)
        .sort((one, other) => other.last_at.localeCompare(one.last_at)),
    }
  }),

  route('GET /api/onboarding/admin/funnel', { ...OPERATOR, query: PERIOD }, (call): AssistantFunnel => {
    const { since, dossiers } = dossiersOf(call)
    const led = dossiers.filter(({ assisted }) => assisted.eligible && assisted.created_at >= since)
    return {
      users: led.length,
      finished: countOf(led, ({ current }) => !current),
      callbacks: led.flatMap(({ callbacks }) => callbacks).length,
      asked: countOf(led, ({ questions }) => questions.length),
      hidden: countOf(led, ({ assisted }) => assisted.hidden),
      devices: { mobile: countOf(led, ({ events }) => events.some(({ device }) => device === 'mobile')) },
      steps: Object.entries(ONBOARDING_STEP_TITLES).map(([id, label]) => {
        const own = led.flatMap(({ steps }) => steps.filter((step) => step.id === id))
        const done = countOf(own, (step) => step.done)
        const skipped = countOf(own, (step) => step.skipped)
        const stuck = countOf(led, ({ current }) => current === id)
        return { id, label, shown: done + skipped + stuck, done, skipped, stuck }
      }),
    }
  }),

  route('GET /api/onboarding/admin/user/:id', OPERATOR, (call): AssistantUserRecord => {
    const account = askedAccount(call)
    const own = callAs(call, account)
    const { person, assisted, steps, current, talks, events, callbacks } = dossierOf(call, account)
    const { eligible, answers, tour, hidden } = assisted
    const context = { orders: own.store.order.all().length, products: visibleRows(own.store).length }
    const resting = Object.entries(assisted.tips_off).filter(([, until]) => until > call.at)
    return {
      user: { ...person, phone: account.phone ?? '', status: account.access_blocked ? 'заблоковано' : 'активний' },
      state: {
        steps,
        current,
        eligible,
        answers: { has_shop: '', mode: '', ...answers },
        tour: tour ?? '',
        hidden,
        context,
      },
      tips: { date: shownDay(call.at), items: tipsOf(own).map(({ id, title }) => ({ id, title })) },
      tips_off: Object.fromEntries(resting.map(([id, until]) => [id, shownDay(until)])),
      callbacks: callbacks.map(({ topic, phone, call_at, called_at }) => ({
        label: topicLabel(topic),
        phone,
        call_at,
        done_at: called_at,
      })),
      chats: talks.map((talk) => ({ ...person, ...entryOf(talk) })),
      events: events.map(({ created_at, step, action, device }) => ({ at: created_at, step, action, device })),
    }
  }),

  route('POST /api/onboarding/admin/say', { ...OPERATOR, body: SAYING }, (call) => {
    const { user_id, text, mode } = call.body
    const account = call.common.account.get(user_id) ?? refuse(404, 'Користувача не знайдено')
    const { assistantTalk } = call.storeOf(account.owner)
    const kind = `admin_${mode}`
    assistantTalk.put({
      id: assistantTalk.nextId(),
      user_id,
      created_at: call.at,
      question: '',
      answer: text,
      status: 'followup',
      tools: JSON.stringify({ kind }),
      page: '',
      followup: { kind },
    })
    audit(call, 'написав від імені Блимаша', account.email)
  }),
]
