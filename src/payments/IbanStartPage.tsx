import { IbanPageFrame } from './IbanPageGuide'

/** What the page of payment links shows until the application is there: the build writes it into the page. */
export default function IbanStartPage() {
  return (
    <IbanPageFrame>
      <p>
        <a href="/?auth=clerk&mode=register">Зареєструйтеся в Kordyx</a>, щоб створювати такі посилання просто із
        замовлень.
      </p>
    </IbanPageFrame>
  )
}
