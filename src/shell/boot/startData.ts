import { readAhead } from '@/core/api/reads'
import { takeEarlyAnswer } from '@/core/api/requests'
import type { SessionUser } from '@/core/session'
import { withoutKeys } from '../withoutKeys'

/** A server that takes the request and then says nothing must not hold the page for ever. */
const PATIENCE = 20_000

const isUser = (answer: unknown): answer is SessionUser =>
  typeof answer === 'object' && answer !== null && 'id' in answer && typeof answer.id === 'number'

async function readUser(token: string, signal: AbortSignal): Promise<SessionUser | null> {
  const headers = { Authorization: `Bearer ${token}` }
  const answer = await (takeEarlyAnswer('/api/auth/me', token) ?? fetch('/api/auth/me', { headers, signal }))
  if (answer.status >= 500) throw new Error(`HTTP ${answer.status}`)
  if (!answer.ok) return null
  const user: unknown = await answer.json()
  if (!isUser(user)) throw new Error('The answer is no account')
  return user
}

/** Whose token this is; null when the server refuses it. Fails when the server can't tell now. */
export function readSessionUser(token: string): Promise<SessionUser | null> {
  const silence = new AbortController()
  return new Promise((resolve, reject) => {
    setTimeout(() => {
      silence.abort()
      reject(new Error('No answer'))
    }, PATIENCE)
    readUser(token, silence.signal).then(resolve, reject)
  })
}

/**
 * The menu names the shops, and an orders page has its rows: known from the first moment, they push nothing down later
 * and nothing is drawn twice. Nobody waits long for that.
 */
export function readStartAnswers(): Promise<unknown> {
  const addresses = new Set(['/api/shops', ...Object.keys(window.__kxAsked?.answers ?? {})])
  const reads = Promise.allSettled([...addresses].map(readAhead))
  return Promise.race([reads, new Promise((resolve) => setTimeout(resolve, 400))])
}

const JSON_TYPE = { 'Content-Type': 'application/json' }
const ignore = () => {}

interface Campaign {
  utm_source: string
  utm_campaign: string | null
  utm_content: string | null
}
export function reportLanding(campaign: Campaign) {
  // The visitor may leave at once: the report still goes out.
  fetch('/api/auth/landing', {
    method: 'POST',
    headers: JSON_TYPE,
    body: JSON.stringify(campaign),
    keepalive: true,
  }).catch(ignore)
}

export function reportAppSeen(token: string, platform: string) {
  fetch('/api/onboarding/app-seen', {
    method: 'POST',
    headers: { ...JSON_TYPE, Authorization: `Bearer ${token}` },
    body: JSON.stringify({ platform }),
  }).catch(ignore)
}

/** Goes out as text, the beacon's own type, so that the browser asks no leave first. */
export function reportCrash(report: { kind: string; msg: string; src: string; url: string }) {
  try {
    navigator.sendBeacon?.('/api/auth/client-error', withoutKeys(JSON.stringify(report)))
  } catch {}
}

/** The start page as it is deployed now; null when the server doesn't give it. */
export async function readStartPage(address: string): Promise<string | null> {
  const answer = await fetch(address, { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) })
  return answer.ok ? answer.text() : null
}
