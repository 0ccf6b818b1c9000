/*
 * Carries the assistant's traffic with the server: cached lists of alerts, tips and follow-ups,
 * the marks made on them, and the posting of questions, files, tasks and call-back requests. Marks
 * on alerts change the cached list first and tell the server after, so the screen does not wait.
 * Failed marks and reports are swallowed; a failed question becomes an answer if the server gave a
 * text, and other failures reach the caller.
 */
import { useMemo } from 'react'
import type { BodyFor } from '@/core/api/contract'
import { ApiError } from '@/core/api/failures'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { MINUTE } from '@/core/durations'
import { whileBusy } from '@/core/events'
import type { AssistantAlert, AssistantAnswer } from '../advice'
import type { Question } from '../assistantContract'
import '../assistantContract'
import { ONBOARDING_ADDRESS } from '../onboardingData'

/**
 * The addresses are also the cache keys, so a read and its refresh have to name the same one.
 */
const ALERTS = '/api/onboarding/alerts'
const TIPS = '/api/onboarding/tips'
const FOLLOWUPS = '/api/onboarding/followups'
export const NARROW_PX = 768

/**
 * One shared empty list keeps its identity between renders, so effects and memos that depend on it
 * do not run again while there is no data.
 */
const NONE: never[] = []
/** Alerts whose mark is on its way: a list that is read meanwhile still has them. */
const beingHandled = new Set<string>()

/**
 * The memo follows `data` alone: a change in `beingHandled` shows only once the cached list
 * changes too.
 */
export function useAlerts() {
  const { data, error } = useRead(ALERTS, {
    refreshInterval: 4 * MINUTE,
    revalidateOnFocus: true,
  })
  const alerts = useMemo(() => data?.items.filter(({ id }) => !beingHandled.has(id)) ?? NONE, [data])
  // An error ends the waiting as well, else whoever waits for the alerts would be held up by a
  // failed read.
  return { alerts, areAlertsAwaited: !data && !error }
}
export const useTips = () =>
  useRead(TIPS, { refreshInterval: 30 * MINUTE, revalidateOnFocus: false }).data?.items ?? NONE
export const useFollowups = () =>
  useRead(FOLLOWUPS, { refreshInterval: 10 * MINUTE, revalidateOnFocus: true }).data?.items ?? NONE

/** For marks and reports, whose failure is nobody's concern. */
const tell = (report: Promise<unknown>) => report.catch(() => {})

/**
 * Returns at once and cannot fail on a refused request. A null step is sent as 'none'.
 */
export function report(step: string | null, action: string) {
  const device = matchMedia(`(max-width: ${NARROW_PX}px)`).matches ? 'mobile' : 'desktop'
  void tell(sendJson('POST', '/api/onboarding/event', { step: step || 'none', action, device }))
}

export const refreshAlerts = () => refreshKeys(ALERTS)
export const refreshAdvice = () => refreshKeys(ALERTS, TIPS)
export function markAlertsSeen() {
  // Else the next change of the known list would have the same news told again.
  void setRead(ALERTS, (known) => known && { items: known.items.map((one) => ({ ...one, new: 0 })) })
  return tell(sendJson('POST', '/api/onboarding/alerts/seen', {}))
}
/**
 * A list not read yet stays undefined, so dropping does not make it look empty.
 */
export const dropAlerts = (isGone: (alert: AssistantAlert) => boolean) =>
  setRead(ALERTS, (known) => known && { items: known.items.filter((one) => !isGone(one)) })

/**
 * The id is noted before the first drop, so a list read during the request is filtered too. The
 * second drop removes the alert from such a list once the note is gone, and the refresh then takes
 * the server's word. `tell` never rejects, so these steps follow a failed mark as well.
 */
export async function markAlertHandled(id: string) {
  const drop = () => dropAlerts((alert) => alert.id === id)
  report('alerts', `checked_${id}`)
  beingHandled.add(id)
  void drop()
  await tell(sendJson('POST', '/api/onboarding/alerts/checked', { id }))
  beingHandled.delete(id)
  void drop()
  void refreshAlerts()
}
export function putOffTip(id: string) {
  report('tips', `off_${id}`)
  void tell(sendJson('POST', '/api/onboarding/tips/off', { id })).then(() => refreshKeys(TIPS))
}
export const markFollowupsSeen = (ids: number[]) =>
  tell(sendJson('POST', '/api/onboarding/followups/seen', { ids })).then(() => refreshKeys(FOLLOWUPS))

/** A refusal that says something is an answer too. */
function spokenRefusal(problem: unknown): AssistantAnswer {
  // Only an `ApiError` whose body has a text passes as an answer; a lost connection, for example,
  // is thrown on.
  const said = problem instanceof ApiError ? (problem.body as AssistantAnswer | null | undefined) : null
  if (!said?.text) throw problem
  return said
}
export const postQuestion = (question: Question) =>
  sendJson('POST', '/api/onboarding/ask', question).catch(spokenRefusal)

/**
 * The history is a list, so it travels in the form as JSON text.
 */
export function postFile(file: File, { question, history, page }: Question) {
  const form = formWith(file, { question, page, history: JSON.stringify(history) })
  return whileBusy(sendForm('/api/onboarding/file', form).catch(spokenRefusal))
}

/**
 * The lists are refreshed after a failure too, since the task may have changed something before it
 * failed. The error still reaches the caller.
 */
export async function postTask(go: string) {
  try {
    return await sendJson('POST', '/api/onboarding/act', { go })
  } finally {
    void refreshKeys(ALERTS, TIPS, '/api/stock', '/api/products', '/api/master-stock', '/api/me/setup-status')
  }
}

/**
 * On a refusal this throws before the refresh, and there is no text to show.
 */
export async function postCallback(request: BodyFor<'POST', '/api/onboarding/callback'>) {
  const { text } = await sendJson('POST', '/api/onboarding/callback', request)
  void refreshKeys(ONBOARDING_ADDRESS)
  return text
}
