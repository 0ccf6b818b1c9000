import type { SessionUser } from '@/core/session'
import type { PublicPageEntry } from '@/core/shell'

/** What the gate shows. */
export type GateView =
  | { kind: 'public'; page: PublicPageEntry; props: Record<string, unknown> }
  | { kind: 'signIn' | 'landing' | 'consent' | 'blocked' | 'workspace' }

const SIGN_IN_PARAMETERS = ['auth', 'auth_token', 'token']
export const asksForSignIn = (search: string) => {
  const query = new URLSearchParams(search)
  return SIGN_IN_PARAMETERS.some((name) => query.has(name))
}

export function chooseView(
  { pathname, search }: Pick<Location, 'pathname' | 'search'>,
  user: Pick<SessionUser, 'access_blocked' | 'impersonated'> | null,
  pages: PublicPageEntry[],
): GateView {
  for (const page of pages) {
    const match = page.path.exec(pathname)
    if (match) return { kind: 'public', page, props: page.props?.(match) ?? {} }
  }
  // The links of the letters work for signed-in people too.
  if (pathname === '/reset-password' || pathname === '/verify-email') return { kind: 'signIn' }
  if (!user) {
    const isSignIn = asksForSignIn(search) || ['/login', '/signup', '/connect-ai'].includes(pathname)
    return { kind: isSignIn ? 'signIn' : 'landing' }
  }
  if (pathname === '/connect-ai') return { kind: 'consent' }
  if (user.access_blocked === 'admin_blocked' && !user.impersonated) return { kind: 'blocked' }
  return { kind: 'workspace' }
}
