import { StandInPage } from '../standin/StandInPage'
import './StartPage.css'

/** What the page of payment links shows until the application is there: the build writes it into the page. */
export default function IbanPage() {
  return (
    <StandInPage title="Посилання на оплату за IBAN">
      Покупець сканує код або відкриває посилання — і платить.
    </StandInPage>
  )
}
