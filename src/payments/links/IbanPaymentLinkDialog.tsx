import { Landmark } from 'lucide-react'
import type { FormEvent } from 'react'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { QrCode } from '@/ui_kit/QrCode'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { GradientSpinner } from '@/ui_kit/spinners'
import { NoSaleNote } from '../NoSaleNote'
import { BANK_TEXT_LENGTH, shownAmount } from '../paymentLink'
import { OTHER_RECEIVER, ReceiverChoice } from './ReceiverChoice'
import { ReceiverFields } from './ReceiverFields'
import { type LinkForm, type MadeLink, useLinkForm } from './useLinkForm'
import './links.css'

export default function IbanPaymentLinkDialog({ onClose }: { onClose: () => void }) {
  const form = useLinkForm()
  return (
    <Dialog
      icon={Landmark}
      title="Рахунок на IBAN"
      subtitle="Клієнт платить зі свого банку на ФОП — без комісії"
      maxWidth={440}
      zIndex={1500}
      isBusy={form.isBusy}
      onClose={onClose}
    >
      {form.made ? <LinkResult link={form.made} onAnother={form.beginAnother} /> : <LinkFields form={form} />}
    </Dialog>
  )
}

function LinkFields({ form }: { form: LinkForm }) {
  const { shops, templates, template, choice, fields, change, isBusy } = form
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    void form.create()
  }
  return (
    <form className="lg-body" onSubmit={handleSubmit}>
      <NoSaleNote />
      {shops.length + templates.length > 0 && (
        <ReceiverChoice shops={shops} templates={templates} value={choice} onChange={form.choose} />
      )}
      {form.isTemplateListMissing && (
        <ReadProblem onRetry={form.rereadTemplates}>Не вдалося завантажити шаблони.</ReadProblem>
      )}
      {template && (
        <div className="link-template">
          <span className="kx-mono">
            {template.code} · {template.iban}
          </span>
          <button type="button" className="kx-op-link" onClick={() => form.deleteTemplate(template)}>
            Видалити шаблон
          </button>
        </div>
      )}
      {choice === OTHER_RECEIVER && (
        <>
          <ReceiverFields nameLabel="ПІБ або назва отримувача" value={form.typed} onChange={form.typeReceiver} />
          <CheckLine checked={fields.isKept} onChange={(isKept) => change({ isKept })}>
            Запамʼятати як шаблон — наступного разу оберете зі списку
          </CheckLine>
        </>
      )}
      <TextField
        label="Сума, ₴ (порожньо — клієнт впише сам)"
        inputMode="decimal"
        placeholder="1299"
        value={fields.amount}
        onChange={(amount) => change({ amount })}
      />
      <TextField
        label="Призначення платежу"
        maxLength={BANK_TEXT_LENGTH}
        value={fields.purpose}
        onChange={(purpose) => change({ purpose })}
      />
      <ErrorNote error={form.error} />
      <Button type="submit" size="lg" kind="primary" disabled={isBusy}>
        {isBusy && <GradientSpinner size="sm" />}
        {isBusy ? 'Створюю…' : 'Створити посилання і QR'}
      </Button>
      {shops.length === 0 && (
        <p className="kx-hint">
          Щоб не вписувати щоразу — збережіть реквізити ФОПа:{' '}
          <ShopCardLink focus="requisites">Налаштування → ФОПи → «Редагувати» → «Реквізити для оплати»</ShopCardLink>.
        </p>
      )}
    </form>
  )
}

const LinkResult = ({ link: { url, name, amount }, onAnother }: { link: MadeLink; onAnother: () => void }) => (
  <div className="lg-body link-shown">
    <h3>{amount ? `${name} · ${shownAmount(amount)}` : name}</h3>
    <QrCode text={url} label="QR для оплати" size={184} />
    <p className="link-address">{url}</p>
    <CopyButton text={url} label="Копіювати посилання" copiedMs={1_800} />
    <p className="kx-hint">
      Надішліть посилання клієнту в Viber, Telegram чи чат — він відкриє його й оплатить у своєму банку: отримувач, сума
      й призначення підставляться самі.
    </p>
    <Button size="lg" kind="ghost" onClick={onAnother}>
      Ще один рахунок
    </Button>
  </div>
)
