import { type ComponentType, lazy, type ReactNode, startTransition, useEffect, useState } from 'react'
import { setRead } from '@/core/api'
import type { SessionUser } from '@/core/session'
import { removeKey, writeJson, writeText } from '@/core/storage'
import { dropAddressParameters } from './address'
import { checkSession, type SessionCheck } from './boot/sessionCheck'
import { PUBLIC_PAGES } from './publicPages'
import { chooseView, type GateView } from './routing'
import WaitingScreen from './WaitingScreen'

const AuthScreen = lazy(() => import('./signin/AuthScreen'))
const LandingPage = lazy(async () => ({ default: (await import('./NotBuiltPage')).LandingStandIn }))
const publicScreens = new Map(PUBLIC_PAGES.map((page) => [page, lazy(page.load) as ComponentType]))

function keepSession({ user, token, isFromAddress, isUnanswered }: SessionCheck) {
  if (user && token) {
    writeText('kordyx_token', token)
    writeJson('kordyx_user', user)
    if (isFromAddress) dropAddressParameters('auth_token', 'signup')
  } else if (token && !isFromAddress && !isUnanswered) {
    removeKey('kordyx_token')
    removeKey('kordyx_user')
  }
}

interface Settled {
  user: SessionUser | null
  /** Chosen once per check or sign-in: a screen that changes the address stays. */
  view: GateView
}

function settle(user: SessionUser | null): Settled {
  if (user) void setRead('/api/auth/me', user)
  return { user, view: chooseView(location, user, PUBLIC_PAGES) }
}

/** Lets signed-in people in, and shows everybody else what needs no account. */
export default function AuthGate({ children }: { children: ReactNode }) {
  const [settled, setSettled] = useState<Settled | null>(null)
  useEffect(() => {
    let isGone = false
    checkSession().then((check) => {
      if (isGone) return
      keepSession(check)
      // The waiting screen stays until the next one's bundle is here.
      startTransition(() => setSettled(settle(check.user)))
    })
    return () => {
      isGone = true
    }
  }, [])

  if (!settled) return <WaitingScreen />
  const { view } = settled
  switch (view.kind) {
    case 'public': {
      const Page = publicScreens.get(view.page) as ComponentType
      return <Page {...view.props} />
    }
    case 'signIn':
      return <AuthScreen onLoggedIn={(user) => startTransition(() => setSettled(settle(user)))} />
    case 'landing':
      return <LandingPage />
    default:
      return children
  }
}
