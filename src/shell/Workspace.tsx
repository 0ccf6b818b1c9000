import { Suspense, useState } from 'react'
import { selectFigures } from '@/core/fieldEntry'
import { leaveEndedSession } from '@/core/leavePage'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { storedUser } from '@/core/session'
import { readText } from '@/core/storage'
import { useSharedSession } from '@/core/useSharedSession'
import { tellWhoseSettings } from '@/core/whoseSettings'
import { showQuestions } from '@/ui_kit/askInDialog'
import { injectDesignCss } from '@/ui_kit/designCss'
import { ImageLightbox } from '@/ui_kit/ImageLightbox'
import { watchGlass } from '@/ui_kit/plainGlass'
import ToastHost from '@/ui_kit/ToastHost'
import { bodyOf } from './pageBundles'
import MainShell from './workspace/MainShell'
import { admittedPage, readRouteFromHash } from './workspace/route'
import ScreenErrorBoundary from './workspace/ScreenErrorBoundary'

const BlockedAccountScreen = loadable(() => import('./gate/BlockedAccountScreen'))
const impersonationBanner = loadable(() => import('./gate/ImpersonationBanner'))

/** The workspace comes with its look and its first page, not with a promise of them. */
export async function prepareWorkspace() {
  injectDesignCss()
  watchGlass()
  showQuestions()
  // Not later: the first figure that somebody corrects would join the old one.
  selectFigures()
  tellWhoseSettings()
  const first = bodyOf(admittedPage(readRouteFromHash(location.hash).page))
  await first.fetch().catch(() => {})
}

/** Everything that a signed-in person has on the page. */
export default function Workspace() {
  const [own] = useState(() => storedUser()?.id)
  useSharedSession(own, leaveEndedSession)
  // The operator who looks in on a blocked account sees first what its people see.
  const [isBlocked, setBlocked] = useState(() => Boolean(storedUser()?.access_blocked))
  return (
    <>
      <ScreenErrorBoundary autoReload>
        <MainShell />
      </ScreenErrorBoundary>
      <ToastHost />
      {readText('kordyx_token_admin_backup') !== null && <LazyPart part={impersonationBanner} />}
      <ImageLightbox />
      {isBlocked && (
        <Suspense fallback={null}>
          <BlockedAccountScreen onClose={() => setBlocked(false)} />
        </Suspense>
      )}
    </>
  )
}
