import { dropRefusedSession, getToken } from '@/core/api/browserSession'
import type { SessionUser } from '@/core/session'
import { writeJson } from '@/core/storage'
import { keepAddressSession } from '../signin/newSession'
import { readSessionUser } from './startData'

const ATTEMPTS = 9
const PAUSE = 3000
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** `undefined` when the server has given no usable answer: then nothing is known. */
async function askPatiently(token: string): Promise<SessionUser | null | undefined> {
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    if (attempt > 1) await pause(PAUSE)
    const user = await readSessionUser(token).catch(() => undefined)
    if (user !== undefined) return user
  }
}

interface SessionCheck {
  user: SessionUser | null
  isUnanswered: boolean
}

/** Finds out who is here, by the address or by the stored session, and keeps what the server confirms. */
export async function checkSession(): Promise<SessionCheck> {
  const addressToken = new URLSearchParams(location.search).get('auth_token')
  const token = addressToken || getToken()
  if (!token) return { user: null, isUnanswered: false }
  const user = await askPatiently(token)
  // Another tab has signed out meanwhile, or in as somebody else.
  if (!addressToken && getToken() !== token) return checkSession()
  if (user && addressToken)
    try {
      keepAddressSession(token, user)
    } catch {
      // A browser that stores nothing can't stay signed in: the sign-in form says why.
      return { user: null, isUnanswered: false }
    }
  else if (user) writeJson('kordyx_user', user)
  else if (user === null && !addressToken && dropRefusedSession()) return checkSession()
  return { user: user ?? null, isUnanswered: user === undefined }
}
