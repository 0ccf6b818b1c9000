import { LiveCallPopup } from './calls/LiveCallPopup'
import { BrowserSoftphone } from './softphone/BrowserSoftphone'

/** What rings on every page of the workspace. */
export default function Telephony() {
  return (
    <>
      <LiveCallPopup />
      <BrowserSoftphone />
    </>
  )
}
