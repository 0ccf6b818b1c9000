import { type FormEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { injectDesignCss } from '@/ui_kit/designCss'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IbanPageFrame } from './IbanPageGuide'
import { IBAN_PAGE_DESCRIPTION, IBAN_PAGE_TITLE } from './ibanPage'
import { createPaymentLink, NO_LINK_TEXT } from './paymentLinkData'
import { CreatedLink, type MadeLink } from './public/CreatedLink'
import { CreatorFields } from './public/CreatorFields'
import { type LinkForm, NEW_LINK_FORM, transferOf } from './public/linkForm'
import { useSavedRequisites } from './public/savedRequisites'
import { usePublicPageHead } from './public/usePublicPageHead'
import './PaymentLinkCreatorPage.css'

injectDesignCss()

/** Anybody makes a payment link here, without an account. */
export default function PaymentLinkCreatorPage() {
  usePublicPageHead(IBAN_PAGE_TITLE, IBAN_PAGE_DESCRIPTION)
  const [form, setForm] = useState(NEW_LINK_FORM)
  const [made, setMade] = useState<MadeLink | null>(null)
  const { saved, remember, forget } = useSavedRequisites()
  const { write, isBusy, error, setError } = useWrite({ otherwise: NO_LINK_TEXT })

  function handleChange(change: Partial<LinkForm>) {
    setForm({ ...form, ...change })
    setError(null)
  }
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    const transfer = transferOf(form)
    if (typeof transfer === 'string') return setError(transfer)
    void write(async () => {
      const { kind, isRemembered } = form
      setMade({ url: await createPaymentLink({ kind, ...transfer }), kind, transfer })
      const { receiver_name: name, receiver_code: code, receiver_iban: iban, purpose } = transfer
      if (isRemembered) remember({ name, code, iban, purpose })
    })
  }
  function handleAnother() {
    setMade(null)
    handleChange({ amount: '' })
  }

  const createLabel = form.kind === 'payment' ? 'Створити посилання на оплату' : 'Створити постійне посилання'
  return (
    <IbanPageFrame>
      {made ? (
        <CreatedLink link={made} onAnother={handleAnother} />
      ) : (
        <form className="pay-card" noValidate onSubmit={handleSubmit}>
          <CreatorFields form={form} saved={saved} onChange={handleChange} onForget={forget} />
          <ErrorNote error={error} />
          <Button type="submit" size="lg" kind="primary" className="pay-button" isBusy={isBusy} busyLabel="Створюю…">
            {createLabel}
          </Button>
          <p className="pay-quiet pay-centered">
            QR за стандартом НБУ. Гроші йдуть напряму на ваш рахунок — Kordyx комісію не бере.
          </p>
        </form>
      )}
      <p className="pay-quiet">
        Продаєте на Prom чи Розетці? У <a href="/?auth=clerk">Kordyx</a> таке посилання створюється із замовлення, а
        оплата на рахунок сама закриває замовлення.
      </p>
    </IbanPageFrame>
  )
}
