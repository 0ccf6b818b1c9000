import { ApiError, errorText, isUnanswered, isUnclear } from '@/core/api/failures'
import { wordsOf } from '@/core/api/pageWords'
import { Declined } from '@/core/askFirst'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { wait } from '@/core/time'
import { byOrder } from '@/orders/byOrder'
import { keptByOrder } from '@/orders/keptByOrder'
import type { OrderSource } from '@/orders/paidRequest'
import type { MeantOrder } from '@/orders/readDoubts'
import type { SeenOrder } from '@/orders/seenOrder'
import { dropForm, makeOneWaybill } from './oneWaybill'

export interface RzdWaybillAnswer {
  ttn?: string
  raw?: { ttn?: string; ext_id?: string }
  note?: string
}

/** What the wait for a number needs of the face that it runs in. */
interface RzdSource extends OrderSource {
  readNumber: (orderId: number) => Promise<{ ready?: boolean; ttn?: string | null }>
  /** Fetches the order anew from its marketplace. */
  resync: (orderId: number) => Promise<unknown>
}

/** How far an order's waybill has come at Rozetka, which gives the number some time after it took the request. */
export type RzdProgress =
  | { phase: 'submitting' }
  | { phase: 'waiting'; since: number }
  /** Accepted, but without a number for now. */
  | { phase: 'accepted' }
  | { phase: 'done'; ttn: string; note?: string }
  /** `isOpen`: the request may have arrived all the same, so none is sent until that is clear. */
  | { phase: 'failed'; problem: string; isOpen?: boolean }

const progress = byOrder<RzdProgress>()
const clear = (orderId: number, phase: RzdProgress['phase']) => {
  const now = progress.get(orderId)
  if (now?.phase === phase && !isPending(now)) progress.set(orderId, undefined)
}
export const clearRzdProblem = (orderId: number) => clear(orderId, 'failed')
export const showRzdProblem = (orderId: number, problem: string) =>
  isPending(progress.get(orderId)) || progress.set(orderId, { phase: 'failed', problem })
/** Whether a second request could make a second waybill. */
export const isPending = (now: RzdProgress | undefined): boolean =>
  now !== undefined && now.phase !== 'done' && (now.phase !== 'failed' || now.isOpen === true)

const SECOND = 1_000
const POLL_MS = 5 * SECOND
export const WAIT_S = 30
const LOOK_MS = 10 * SECOND
/** No number comes later than this. */
const LONGEST_MS = 5 * 60 * SECOND
const RESYNC_MS = 8 * SECOND

// Requests without a number are remembered past a reload, by order ---------------------------------------------------

interface Pending {
  since: number
  /** Rozetka has said yes; else only the answer may have been lost. */
  isAccepted: boolean
}
const unnumbered = keptByOrder<Pending>('kx_rzd_pending', LONGEST_MS)

const maybeAccepted = (problem: string) =>
  `${problem.replace(/\.$/, '')}. Розетка могла прийняти заявку: чекаємо на номер до 5 хвилин, щоб не вийшло двох ТТН.`
/** Waits on for a number that did not come in time. */
function followUp(source: RzdSource, orderId: number, { since, isAccepted }: Pending, problem = 'Відповіді не було') {
  if (isAccepted) progress.set(orderId, { phase: 'accepted' })
  else progress.set(orderId, { phase: 'failed', problem: maybeAccepted(problem), isOpen: true })
  void lookOut(source, orderId, since)
}

/** Rozetka's waybills for one face, which calls this once: the waits that a reload broke off go on from here. */
export function rzdWaybills(source: RzdSource) {
  for (const [id, pending] of Object.entries(unnumbered.all())) followUp(source, Number(id), pending)
  return {
    useRzdProgress: progress.use,
    /**
     * False: the order had its waybill already, and the user has been told. Failures are part of the progress; only
     * `ChangedMeanwhile` is thrown, since the form has to follow it, and `Declined`.
     */
    makeRzdWaybill: (seen: SeenOrder, ask: (order: MeantOrder) => Promise<RzdWaybillAnswer>) =>
      create(source, seen, ask),
    /** For a request that was sent elsewhere and taken without a number. */
    awaitRzdNumber: (orderId: number, note?: string) => void waitForNumber(source, orderId, note),
    isRzdNumberAwaited: (orderId: number) => isPending(progress.get(orderId)) || Boolean(unnumbered.get(orderId)),
  }
}

// The request ----------------------------------------------------------------------------------------------------------

/** Dialogs that show an order's progress: only where there is none, a notice tells how it ended. */
const shown = new Set<number>()
export function showProgressOf(orderId: number) {
  shown.add(orderId)
  return () => {
    shown.delete(orderId)
    clear(orderId, 'done')
  }
}

/** How the user knows the orders that were asked for here. */
const labels = new Map<number, string>()

async function create(
  source: RzdSource,
  seen: SeenOrder,
  ask: (order: MeantOrder) => Promise<RzdWaybillAnswer>,
): Promise<boolean> {
  const orderId = seen.id
  labels.set(orderId, orderNoLabel(seen))
  if (isPending(progress.get(orderId))) return true
  const asked = unnumbered.get(orderId)
  if (asked) {
    followUp(source, orderId, asked) // from another tab
    return true
  }
  progress.set(orderId, { phase: 'submitting' })
  let isSent = false
  try {
    const made = await makeOneWaybill(seen, (order) => {
      isSent = true
      unnumbered.set(orderId, { since: Date.now(), isAccepted: false })
      return ask(order)
    })
    if (!made) {
      unnumbered.drop(orderId)
      progress.set(orderId, undefined)
      return false
    }
    const ttn = made.ttn || made.raw?.ttn || made.raw?.ext_id
    if (ttn) finish(source, orderId, ttn, made.note)
    else void waitForNumber(source, orderId, made.note)
  } catch (problem) {
    if (problem instanceof ChangedMeanwhile || problem instanceof Declined) {
      progress.set(orderId, undefined)
      throw problem
    }
    fail(source, orderId, problemText(problem), isSent && (isUnanswered(problem) || isUnclear(problem)))
  }
  return true
}

function problemText(problem: unknown): string {
  if (!(problem instanceof ApiError) || !problem.text) return errorText(problem)
  return `HTTP ${problem.status} — сервер віддав не-JSON: ${wordsOf(problem.text)}`
}

function fail(source: RzdSource, orderId: number, problem: string, isOpen: boolean) {
  if (isOpen) followUp(source, orderId, { since: Date.now(), isAccepted: false }, problem)
  else {
    unnumbered.drop(orderId)
    progress.set(orderId, { phase: 'failed', problem })
  }
  if (shown.has(orderId)) return
  const title = `${labels.get(orderId) ?? `#${orderId}`}: ${isOpen ? 'Розетка не відповіла' : 'ТТН немає'}`
  showToast({ ok: false, title, text: isOpen ? maybeAccepted(problem) : problem, ms: 12_000 })
}

function finish(source: RzdSource, orderId: number, ttn: string, note?: string) {
  unnumbered.drop(orderId)
  dropForm(orderId)
  const isShown = shown.has(orderId)
  progress.set(orderId, isShown ? { phase: 'done', ttn, note } : undefined)
  if (!isShown) showToast({ ok: true, title: `ТТН ${ttn} створено`, text: note })
  source.refresh()
  void resync(source, orderId)
}
/** The marketplace's own record of the order follows a little later. */
async function resync(source: RzdSource, orderId: number) {
  await source.resync(orderId).catch(() => {})
  await wait(RESYNC_MS)
  await source.resync(orderId).catch(() => {})
}

async function waitForNumber(source: RzdSource, orderId: number, note?: string) {
  const since = Date.now()
  unnumbered.set(orderId, { since, isAccepted: true })
  progress.set(orderId, { phase: 'waiting', since })
  for (;;) {
    await wait(POLL_MS)
    if (Math.floor((Date.now() - since) / SECOND) >= WAIT_S) break
    const found = await source.readNumber(orderId).catch(() => null)
    if (found?.ready && found.ttn) return finish(source, orderId, found.ttn, note)
  }
  source.refresh()
  void resync(source, orderId)
  followUp(source, orderId, { since, isAccepted: true })
}

/** Looks now and then whether the order has its number. */
async function lookOut(source: RzdSource, orderId: number, since: number) {
  // A computer that slept over the last look, or was without a network, has not looked yet.
  for (let hasLooked = false; !hasLooked || Date.now() - since < LONGEST_MS; ) {
    await wait(LOOK_MS)
    if (!isPending(progress.get(orderId))) return
    // A refusal is an answer: the order may be deleted.
    const order = await source.reread(orderId).catch((problem) => (isUnanswered(problem) ? null : undefined))
    if (order?.ttn) return finish(source, orderId, order.ttn)
    hasLooked = order !== null
  }
  const problem = 'Розетка не дала номера ТТН. Перевірте замовлення в її кабінеті, а тоді спробуйте ще раз.'
  fail(source, orderId, problem, false)
}
