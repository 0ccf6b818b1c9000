/*
 * Decides from the address and the person what to show, without touching the browser or the
 * network. chooseRoot picks the face from the token's presence, while chooseView needs the user
 * and the page list. In both the first rule that fits wins, so the order of the checks is the
 * behaviour.
 */
import { isShutOut, type SessionUser } from '@/core/session'
import type { PublicPageEntry } from '@/core/shell'
import type { RootKey } from './roots'

type Address = Pick<Location, 'pathname' | 'search'>

/**
 * Presence counts, not the value: ?auth_token= asks for sign-in though it is empty, while
 * ?author=me does not, as names are compared whole.
 */
const asksForSignIn = (search: string) => {
  const query = new URLSearchParams(search)
  return ['auth', 'auth_token', 'token'].some((name) => query.has(name))
}

/** Where the links of our letters lead. */
export const isLetterPath = (pathname: string) => pathname === '/reset-password' || pathname === '/verify-email'

/** The face that this page load shows. */
export function chooseRoot({ pathname, search }: Address, isNative: boolean, hasToken: boolean): RootKey {
  if (isNative || new URLSearchParams(search).get('native') === '1') return 'phone'
  if (pathname.startsWith('/drop/')) return 'dropper'
  return !hasToken && pathname === '/' && !asksForSignIn(search) ? 'landing' : 'workspace'
}

/** What the gate shows. */
export type GateView =
  | { kind: 'public'; page: PublicPageEntry; props: Record<string, unknown> }
  | { kind: 'signIn' | 'landing' | 'consent' | 'blocked' | 'workspace' }

export function chooseView(
  { pathname, search }: Address,
  user: Pick<SessionUser, 'access_blocked' | 'impersonated'> | null,
  pages: readonly PublicPageEntry[],
): GateView {
  for (const page of pages) {
    const match = page.path.exec(pathname)
    // An entry without `props` hands over an empty object, so the view has props in either case.
    if (match) return { kind: 'public', page, props: page.props?.(match) ?? {} }
  }
  // The links of the letters work for signed-in people too.
  if (isLetterPath(pathname)) return { kind: 'signIn' }
  // Visitors leave here, so the checks below can rely on a user.
  if (!user) {
    const isSignIn = asksForSignIn(search) || ['/login', '/signup', '/connect-ai'].includes(pathname)
    return { kind: isSignIn ? 'signIn' : 'landing' }
  }
  if (pathname === '/connect-ai') return { kind: 'consent' }
  if (isShutOut(user)) return { kind: 'blocked' }
  return { kind: 'workspace' }
}
