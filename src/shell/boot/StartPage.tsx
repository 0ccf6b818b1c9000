import { BOOT_CSS } from '@/ui_kit/spinners'
import LandingStandIn from '../standin/LandingStandIn'
import WaitingScreen from '../WaitingScreen'
import './StartPage.css'

/** What the start page shows until the application is there: the build writes it into the page. */
export default function StartPage() {
  return (
    <>
      <div className="prerender-landing">
        <LandingStandIn />
      </div>
      <div className="prerender-waiting">
        <style>{BOOT_CSS}</style>
        <WaitingScreen />
      </div>
    </>
  )
}
