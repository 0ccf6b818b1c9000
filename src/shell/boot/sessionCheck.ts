import { getToken } from '@/core/api'
import type { SessionUser } from '@/core/session'

/** What is known of the session once the check has ended. */
export interface SessionCheck {
  user: SessionUser | null
  /** The token that was checked, and whether the address brought it. */
  token: string | null
  isFromAddress: boolean
  /** The server never gave a usable answer: nothing is known, and the stored session stays. */
  isUnanswered: boolean
}

const ATTEMPTS = 9
const PAUSE = 3000
/** A server that accepts the request and then says nothing must not hold the page for ever. */
const PATIENCE = 20_000

const isUser = (answer: unknown): answer is SessionUser =>
  typeof answer === 'object' && answer !== null && 'id' in answer && typeof answer.id === 'number'

/** The user, null when the server refuses the token; fails when the server can't answer now. */
async function askOnce(token: string): Promise<SessionUser | null> {
  const answer = await fetch('/api/auth/me', {
    headers: { Authorization: `Bearer ${token}` },
    signal: AbortSignal.timeout(PATIENCE),
  })
  if (answer.status >= 500) throw new Error(`HTTP ${answer.status}`)
  if (!answer.ok) return null
  const user: unknown = await answer.json()
  if (!isUser(user)) throw new Error('The answer is no account')
  return user
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

export async function checkSession(): Promise<SessionCheck> {
  const addressToken = new URLSearchParams(location.search).get('auth_token')
  const token = addressToken || getToken()
  const known = { token, isFromAddress: Boolean(addressToken) }
  if (!token) return { ...known, user: null, isUnanswered: false }
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    try {
      return { ...known, user: await askOnce(token), isUnanswered: false }
    } catch {
      if (attempt < ATTEMPTS) await pause(PAUSE)
    }
  }
  return { ...known, user: null, isUnanswered: true }
}
