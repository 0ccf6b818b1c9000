import type { CallAiAnalysis } from '@/conversations/call'
import { normalizePhoneUa } from '@/core/format'
import { hearerOf } from '../automations/alerts'
import { later } from '../core/days'
import type { Due } from '../core/due'
import { emit } from '../core/events'
import { commonBeside, type Store } from '../core/facts'
import { analyseByItself } from './callAi'
import { type PbxFacts, type Provider, pbxOf } from './telephonyFacts'

export interface CallFacts {
  id: number
  shop_id: number
  provider: Provider
  direction: 'in' | 'out'
  /** The buyer's number as "+380…"; empty when it is hidden. */
  phone: string
  pbx_number: string | null
  /** The extension that took or placed it, and whose it was then. */
  internal_number: string | null
  user: number | null
  started_at: string
  answered_at: string | null
  /** None while the call is on. */
  ended_at: string | null
  /** Of a missed call: when the seller next called that number, or spoke with it. */
  returned_at: string | null
  ai: CallAiAnalysis | null
  /** The file, once somebody has asked to hear it. */
  recording?: string
  /** What its played ends will do by themselves. */
  script: { answers_at: string | null; ends_at: string } | null
}
declare module '../core/facts' {
  interface Facts {
    call: CallFacts
  }
}
declare module '../core/events' {
  interface Events {
    /** `isAlerting`: the shop wants a task "Передзвонити" for it. */
    'call.missed': { call: CallFacts; isAlerting: boolean }
    /** Somebody has called this number back, or tried to. */
    'call.returned': { call: CallFacts }
  }
}

export const isMissed = ({ direction, answered_at, ended_at }: CallFacts) =>
  direction === 'in' && ended_at !== null && !answered_at
export const isUnreturned = (call: CallFacts) => isMissed(call) && call.phone !== '' && !call.returned_at

export const secondsBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / 1000)
export const secondsAfter = (time: string, seconds: number) => later(time, seconds * 1000)
export const talkSeconds = ({ answered_at, ended_at }: CallFacts) =>
  answered_at && ended_at ? Math.max(1, secondsBetween(answered_at, ended_at)) : 0

interface NewCall extends Pick<CallFacts, 'direction' | 'phone'> {
  extension?: string | null
  /** Seconds until the other end takes it; without them it rings out. */
  answersAfter?: number
  talksFor?: number
}
const RING_SECONDS = 45
/** A talk that nobody ends does not stay on for ever. */
const LONGEST_TALK = 3600

function ownerOfExtension(store: Store, pbx: PbxFacts, extension: string | null): number | null {
  if (!extension) return null
  const { account } = commonBeside(store)
  // The number of somebody who has left the team may be another one's by now.
  const [user] = Object.entries(pbx.user_ext).find(([id, own]) => own === extension && account.get(Number(id))) ?? []
  return user ? Number(user) : (store.softphone.find('extension', extension)?.id ?? null)
}

export function startCall(store: Store, pbx: PbxFacts, asked: NewCall, at: string): CallFacts {
  const { direction, extension = null, answersAfter, talksFor = LONGEST_TALK } = asked
  const answers_at = answersAfter === undefined ? null : secondsAfter(at, answersAfter)
  store.pbx.put({ ...pbx, last_event_at: at })
  return store.call.put({
    id: store.call.nextId(),
    shop_id: pbx.shop_id,
    provider: pbx.provider,
    direction,
    phone: normalizePhoneUa(asked.phone),
    pbx_number: pbx.number,
    internal_number: extension,
    user: ownerOfExtension(store, pbx, extension),
    started_at: at,
    answered_at: null,
    ended_at: null,
    returned_at: null,
    ai: null,
    script: { answers_at, ends_at: answers_at ? secondsAfter(answers_at, talksFor) : secondsAfter(at, RING_SECONDS) },
  })
}

/** Whether it rings in this browser: a call out at whoever has asked for it, a buyer's at all who may know of it. */
export function ringsAt(store: Store, { internal_number, shop_id }: CallFacts, extension: string): boolean {
  const handset = store.softphone.find('extension', extension)
  if (handset?.shop_id !== shop_id) return false
  if (internal_number) return extension === internal_number
  return hearerOf(store, handset.id, { rights: ['calls'], shop_id }) !== undefined
}

/** Somebody really takes the call, at this extension. */
export function answerCall(store: Store, call: CallFacts, extension: string, at: string): CallFacts {
  const user = ownerOfExtension(store, pbxOf(store, call.shop_id, call.provider), extension)
  const script = { answers_at: null, ends_at: secondsAfter(at, LONGEST_TALK) }
  return store.call.put({ ...call, internal_number: extension, user, answered_at: at, script })
}

/** A call is over, however it went. */
export function endCall(store: Store, live: CallFacts, at: string) {
  if (live.ended_at) return
  const call = store.call.put({ ...live, ended_at: at, script: null })
  const pbx = pbxOf(store, call.shop_id, call.provider)
  if (isMissed(call)) return emit(store, 'call.missed', { call, isAlerting: pbx.missed_alerts }, at)
  if (pbx.auto_ai) analyseByItself(store, call, talkSeconds(call), at)
  for (const one of store.call.where('phone', call.phone))
    if (isUnreturned(one) && one.started_at <= call.started_at) store.call.put({ ...one, returned_at: call.started_at })
  emit(store, 'call.returned', { call }, at)
}

export const liveCalls = (store: Store) =>
  store.call.where('ended_at', null).toSorted((one, other) => one.id - other.id)
/** The calls that concern this person, his own first: whom a colleague talks with, or calls, is no news to him. */
export function liveCallsOf(store: Store, user: number) {
  const isHeld = ({ direction, answered_at }: CallFacts) => direction === 'out' || answered_at !== null
  const calls = liveCalls(store).filter((call) => !isHeld(call) || call.user === null || call.user === user)
  const isOwn = (call: CallFacts) => isHeld(call) && call.user === user
  return [...calls.filter(isOwn), ...calls.filter((call) => !isOwn(call))]
}

/** Lets the played ends of the calls that are on pick up and hang up. */
export function playCalls({ store, at }: Pick<Parameters<Due>[0], 'store' | 'at'>) {
  for (const live of liveCalls(store)) {
    if (!live.script) continue
    const { answers_at, ends_at } = live.script
    const isTaken = answers_at && answers_at <= at && !live.answered_at
    const call = isTaken ? store.call.put({ ...live, answered_at: answers_at }) : live
    if (ends_at <= at) endCall(store, call, ends_at)
  }
}
