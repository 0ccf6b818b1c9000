import { leaveEndedSession } from '../leavePage'
import { disownSession, dropRefusedSession, getActiveShopId, getToken } from './browserSession'
import type { ApiError } from './failures'

/** How one face of the client (the workspace, the phone, the dropper's page) speaks to the server. */
export interface Face {
  /** Sent with every request to `/api`; asked anew each time. */
  headers: () => Record<string, string>
  /** What a POST, PUT or PATCH carries when it has nothing to tell; else no body at all. */
  emptyBody?: object
  /** A read through the cache was answered 401. `token` is the one that it went out with. */
  onSessionRefused?: (token: string | null) => void
  /** Its own words for what failed, and what follows from it. `token` is the one that the request went out with. */
  failure?: (problem: ApiError, token: string | null) => ApiError
  /** Its own way to answer `useRead`. `isFresh`: the answer decides about a write, so a kept copy won't do. */
  read?: <T>(address: string, rules: { shopId?: number; mayBeNull?: boolean; isFresh: boolean }) => Promise<T>
}

export function authHeaders(): Record<string, string> {
  const token = getToken()
  return token ? { Authorization: `Bearer ${token}` } : {}
}
export function apiHeaders(): Record<string, string> {
  const shop = getActiveShopId()
  return shop ? { ...authHeaders(), 'X-Active-Shop-Id': shop } : authHeaders()
}

let refusedToken: string | null = null
const WORKSPACE: Face = {
  headers: apiHeaders,
  onSessionRefused(token) {
    // Without a session a reload would end in the same refusal, for ever. Many requests are refused at once: whoever
    // stays for a text is asked once.
    if (!token || token === refusedToken) return
    refusedToken = token
    // Meanwhile the browser may have another session, which is good. An operator may stay for what he typed for the
    // seller: it must not be saved into his own account.
    if (getToken() === token && dropRefusedSession()) disownSession(true)
    leaveEndedSession()
  },
}
/** For a page whose address is its key: a seller's session in the same browser is neither sent nor ended. */
export const WITHOUT_SESSION: Face = { headers: () => ({}) }

let declared = WORKSPACE
export const currentFace = () => declared

/** A root other than the workspace calls this once, before its first request. */
export function declareFace(face: Face) {
  declared = face
}
