import { BOOT_CSS } from '@/ui_kit/BootSpinner'
import WaitingScreen from '../gate/WaitingScreen'
import './StartPage.css'

/** What those who will not see the landing page see until the application is there: the build writes it into the page. */
export default function StartPage() {
  return (
    <div className="prerender-waiting">
      <style>{BOOT_CSS}</style>
      <WaitingScreen />
    </div>
  )
}
