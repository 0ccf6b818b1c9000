import ImpersonationBanner from './ImpersonationBanner'
import InstagramConnectToast from './InstagramConnectToast'
import MainShell from './MainShell'
import ScreenErrorBoundary from './ScreenErrorBoundary'
import ToastHost from './ToastHost'

/** Everything that a signed-in person has on the page. */
export default function Workspace() {
  return (
    <>
      <ScreenErrorBoundary autoReload>
        <MainShell />
      </ScreenErrorBoundary>
      <ToastHost />
      <InstagramConnectToast />
      <ImpersonationBanner />
    </>
  )
}
