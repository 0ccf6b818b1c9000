/*
 * Serves the assistant's alerts, tips, quick action and follow-up answers. Alerts are worked out
 * afresh at each request, while the stored facts hold three maps from alert id to event names:
 * shown at the last look, told to the person, and checked off. Reading the list updates what is
 * shown, and the two POST routes then move those shown events into told or checked. Tips keep just
 * the time until which they rest.
 */
import { isDeepStrictEqual } from 'node:util'
import type { AssistantAlert, AssistantFollowup } from '@/assistant/advice'
import { mayUseShop } from '@/core/access'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { alertsOf } from './alerts'
import { assistedOf, changeAssisted } from './assistantFacts'
import { extendDiscounts, tipsOf } from './tips'

const TIP_RESTS_DAYS = 7
const NAMED = { id: field.filled(60) }

type Events = Record<string, string[]>
const eventsOf = (call: RouteCall): Events => Object.fromEntries(alertsOf(call).map(({ id, events }) => [id, events]))
/** Of all the person's ФОПи, whichever is chosen just now. */
const allEventsOf = (call: RouteCall) =>
  eventsOf({ ...call, shopId: null, isShopShown: (shop) => shop == null || mayUseShop(call.user, shop) })

/** What the person knows of with what they have just seen, without what is over. */
function addedTo(call: RouteCall, known: Events = {}, seen: Events = {}): Events {
  // An event counts if either map has it under the same alert id. With known 1 and 2, seen 3, and
  // 2, 3 and 4 still present, the result is 2 and 3: 1 is over and 4 has not been seen.
  const isKnown = (id: string, event: string) => known[id]?.includes(event) || seen[id]?.includes(event)
  const all = Object.entries(allEventsOf(call))
  return Object.fromEntries(all.map(([id, events]) => [id, events.filter((event) => isKnown(id, event))]))
}
/**
 * A missing list of known events makes every event count as new.
 */
const countOutside = (events: string[], known: string[] = []) => events.filter((event) => !known.includes(event)).length

export default [
  route('GET /api/onboarding/alerts', { right: 'member' }, (call): { items: AssistantAlert[] } => {
    // What is there at the first look is no news.
    const { checked, told = allEventsOf(call), shown: before } = assistedOf(call)
    // A checked alert stays hidden until it gains an event outside its checked list, and then it
    // comes back with all its present events.
    const open = alertsOf(call).filter(({ id, events }) => countOutside(events, checked[id]) > 0)
    const shown = Object.fromEntries(open.map(({ id, events }) => [id, events]))
    // The first look has no stored map, so it writes even when nothing is open. That fixes the
    // starting point against which later events count as new.
    if (!isDeepStrictEqual(shown, before)) changeAssisted(call, { told, shown })
    return { items: open.map(({ events, ...alert }) => ({ ...alert, new: countOutside(events, told[alert.id]) })) }
  }),
  route('POST /api/onboarding/alerts/seen', { right: 'member' }, (call) => {
    // It takes what the last look showed, not what exists now, so an event that arose in between
    // is still counted as new.
    const { told, shown = eventsOf(call) } = assistedOf(call)
    changeAssisted(call, { told: addedTo(call, told, shown) })
  }),
  route('POST /api/onboarding/alerts/checked', { right: 'member', body: NAMED }, (call) => {
    const { id } = call.body
    const { checked, shown = eventsOf(call) } = assistedOf(call)
    // An id that was not shown changes nothing, and the other alerts' checked events are kept.
    if (shown[id]) changeAssisted(call, { checked: addedTo(call, checked, { [id]: shown[id] }) })
  }),

  route('GET /api/onboarding/tips', { right: 'member' }, (call) => {
    const { tips_off } = assistedOf(call)
    // The stored value is the time at which the rest ends, so the tip returns once the call's time
    // reaches it. A tip with no entry is shown.
    return { items: tipsOf(call).filter(({ id }) => (tips_off[id] ?? '') <= call.at) }
  }),
  route('POST /api/onboarding/tips/off', { right: 'member', body: NAMED }, (call) => {
    // Looking the id up among the current tips keeps unknown ids out of the stored map. The
    // negative number of days below gives a time seven days ahead.
    const tip = tipsOf(call).find(({ id }) => id === call.body.id)
    if (tip)
      changeAssisted(call, {
        tips_off: { ...assistedOf(call).tips_off, [tip.id]: timeBefore(call.now, -TIP_RESTS_DAYS) },
      })
  }),

  route('POST /api/onboarding/act', { right: 'member', body: { go: field.filled(300) } }, (call) =>
    call.body.go === 'do:extend_discounts' ? { text: extendDiscounts(call) } : refuse(400, 'Такого я ще не вмію'),
  ),

  route('GET /api/onboarding/followups', { right: 'member' }, ({ store, user }): { items: AssistantFollowup[] } => ({
    items: store.assistantTalk
      .where('status', 'followup')
      .filter(({ user_id }) => user_id === user.id)
      .map(({ id, question, answer, followup }) => ({ id, question, text: answer, kind: 'answer', ...followup }))
      .sort((one, other) => one.id - other.id),
  })),
  route(
    'POST /api/onboarding/followups/seen',
    { right: 'member', body: { ids: field.list(field.id()) } },
    ({ store, user, session, body }) => {
      // An operator acting in the person's session must not use up follow-ups that the person has
      // not read yet.
      if (session.acting_operator) return
      for (const talk of store.assistantTalk.where('status', 'followup'))
        if (talk.user_id === user.id && body.ids.includes(talk.id))
          store.assistantTalk.put({ ...talk, status: 'followup_seen' })
    },
  ),
]
