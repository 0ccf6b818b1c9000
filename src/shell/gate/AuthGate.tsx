import { type ReactNode, useEffect, useState } from 'react'
import { getToken } from '@/core/api/browserSession'
import { setRead } from '@/core/api/reads'
import { sendEvent } from '@/core/events'
import { restoreKept } from '@/core/kept'
import { loadable } from '@/core/loading/loadable'
import type { SessionUser } from '@/core/session'
import { readText } from '@/core/storage'
import { earlyStyles } from '../boot/earlyStyles'
import { fetchLater } from '../boot/fetchLater'
import { checkSession } from '../boot/sessionCheck'
import { readStartAnswers } from '../boot/startData'
import { PUBLIC_PAGES } from '../publicPages'
import { CONSENT_PAGE, ROOTS } from '../roots'
import { chooseView, type GateView } from '../routing'
import { landingProps, withProps } from '../withFeatures'
import { Workspace } from '../workspaceBundle'
import ServerSilentNotice from './ServerSilentNotice'
import WaitingScreen from './WaitingScreen'

const AuthScreen = loadable(() => import('../signin/AuthScreen'))
const LandingPage = loadable(withProps(ROOTS.landing, landingProps))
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
    restoreKept()
    void setRead('/api/auth/me', user)
    sendEvent('signed-in')
  }
  return { user, view: chooseView(location, user, PUBLIC_PAGES) }
}
/** All that the next drawing needs is here before it starts: React draws what it had to wait for in small pieces. */
async function fetchView(view: GateView) {
  if (view.kind === 'workspace') await Promise.all([readStartAnswers(), Workspace.fetch(), earlyStyles()])
  if (view.kind === 'signIn') await AuthScreen.fetch()
  if (view.kind === 'landing') await LandingPage.fetch()
  if (view.kind === 'public') await publicScreens.get(view.page)?.fetch()
}
async function prepared(settled: Settled): Promise<Settled> {
  // A bundle that does not come is told of by the screen itself.
  await fetchView(settled.view).catch(() => {})
  return settled
}

const UNANSWERED = { user: null, isUnanswered: true }
/** Who brings no session is nobody: there is nothing to ask the server. */
const hasSession = () => Boolean(getToken() || new URLSearchParams(location.search).get('auth_token'))
async function settleSession(): Promise<Settled> {
  const { user, isUnanswered } = hasSession() ? await checkSession().catch(() => UNANSWERED) : { user: null }
  return prepared({ ...settle(user), isUnanswered })
}

/** The start page shows its own waiting screen meanwhile. Past this, the one that can be used takes its place. */
const PATIENCE = 5_000
let first: Settled | undefined
let settling: Promise<Settled> | undefined
export async function prepareFirstScreen() {
  settling = settleSession()
  const arrival = settling.then((settled) => {
    first = settled
  })
  await Promise.race([arrival, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
}

/** Lets signed-in people in, and shows everybody else what needs no account. */
export default function AuthGate({ children }: { children: ReactNode }) {
  const [settled, setSettled] = useState(first)
  useEffect(() => {
    settling?.then(setSettled)
  }, [])
  const handleLoggedIn = async (signedIn: SessionUser) => {
    setSettled(undefined)
    setSettled(await prepared(settle(signedIn)))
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
