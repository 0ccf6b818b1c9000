import { type ReactNode, useEffect, useRef, useState } from 'react'
import { getToken, setRead } from '@/core/api'
import { sendEvent } from '@/core/events'
import { loadable } from '@/core/loadable'
import type { SessionUser } from '@/core/session'
import { readText } from '@/core/storage'
import { fetchLater } from './boot/fetchLater'
import { checkSession } from './boot/sessionCheck'
import { readStartAnswers } from './boot/startData'
import { PUBLIC_PAGES } from './publicPages'
import { CONSENT_PAGE, ROOTS } from './roots'
import { chooseView, type GateView } from './routing'
import ServerSilentNotice from './ServerSilentNotice'
import WaitingScreen from './WaitingScreen'

const AuthScreen = loadable(() => import('./signin/AuthScreen'))
const LandingPage = loadable(ROOTS.landing)
const ConsentPage = loadable(CONSENT_PAGE)
const BlockedAccountScreen = loadable(() => import('./BlockedAccountScreen'))
const DemoAccount = loadable(() => import('./DemoAccount'))
const publicScreens = new Map(PUBLIC_PAGES.map((page) => [page, loadable(page.load)]))

interface Settled {
  user: SessionUser | null
  /** Chosen once per check or sign-in: a screen that changes the address stays. */
  view: GateView
  isUnanswered?: boolean
}
function settle(user: SessionUser | null): Settled {
  if (user) {
    void setRead('/api/auth/me', user)
    sendEvent('signed-in')
  }
  return { user, view: chooseView(location, user, PUBLIC_PAGES) }
}
/** All that the first drawing needs is here before it starts: React draws what it had to wait for in small pieces. */
async function letIn(user: SessionUser, fetchWorkspace: Props['fetchWorkspace']): Promise<Settled> {
  const next = settle(user)
  // A bundle that does not come is told of by the screen itself.
  if (next.view.kind === 'workspace') await Promise.all([readStartAnswers(), fetchWorkspace().catch(() => {})])
  return next
}

/** Who brings no session is nobody: there is nothing to ask the server. */
const settleAtOnce = () => (getToken() || new URLSearchParams(location.search).get('auth_token') ? null : settle(null))

/** Fetches the screen that is known before anything is drawn; the first drawing then shows it. */
export async function fetchFirstScreen() {
  const view = settleAtOnce()?.view
  if (view?.kind === 'signIn') await AuthScreen.fetch()
  if (view?.kind === 'landing') await LandingPage.fetch()
  if (view?.kind === 'public') await publicScreens.get(view.page)?.fetch()
}

interface Props {
  fetchWorkspace: () => Promise<unknown>
  children: ReactNode
}
/** Lets signed-in people in, and shows everybody else what needs no account. */
export default function AuthGate({ fetchWorkspace, children }: Props) {
  const [settled, setSettled] = useState<Settled | null>(settleAtOnce)
  const isKnown = useRef(settled !== null)
  useEffect(() => {
    if (isKnown.current) return
    let isGone = false
    const unanswered = { user: null, isUnanswered: true }
    checkSession()
      .catch(() => unanswered)
      .then(async ({ user, isUnanswered }) => {
        const next = user ? await letIn(user, fetchWorkspace) : settle(null)
        if (!isGone) setSettled({ ...next, isUnanswered })
      })
    return () => {
      isGone = true
    }
  }, [fetchWorkspace])
  const handleLoggedIn = async (signedIn: SessionUser) => {
    setSettled(null)
    const next = await letIn(signedIn, fetchWorkspace)
    setSettled(next)
  }
  const isSigningIn = settled?.view.kind === 'signIn'
  useEffect(() => {
    if (isSigningIn) fetchLater('workspace', `page:${readText('kx_page') ?? 'overview'}`)
  }, [isSigningIn])

  if (!settled) return <WaitingScreen />
  const { user, view, isUnanswered } = settled
  switch (view.kind) {
    case 'public': {
      const Page = publicScreens.get(view.page)
      return Page && <Page {...view.props} />
    }
    case 'signIn':
    case 'landing':
      return (
        <>
          {view.kind === 'landing' ? <LandingPage /> : <AuthScreen onLoggedIn={handleLoggedIn} />}
          {isUnanswered && <ServerSilentNotice />}
        </>
      )
    case 'consent':
      return <ConsentPage />
    case 'blocked':
      return <BlockedAccountScreen />
    default:
      return user?.is_demo ? <DemoAccount>{children}</DemoAccount> : children
  }
}
