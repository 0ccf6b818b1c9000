import { useState } from 'react'
import { TextField } from '@/ui_kit/Field'
import { QrCode } from '@/ui_kit/QrCode'
import { BANK_TEXT_LENGTH, type PaymentLinkRecord, USUAL_PURPOSE } from '../paymentLink'
import { BankAppChooser } from './BankAppChooser'
import { deviceOf } from './bankApps'
import { CollapsibleSection } from './CollapsibleSection'
import { CopyRow } from './CopyRow'
import { hasAmount, paymentOf } from './payment'

/** Asks for what the link leaves open, and offers the ways to pay it. */
export function PaymentWays({ link }: { link: PaymentLinkRecord }) {
  const [typedAmount, setAmount] = useState('')
  const [typedPurpose, setPurpose] = useState('')
  const { purpose, bankLink } = paymentOf(link, { amount: typedAmount, purpose: typedPurpose })
  const device = deviceOf(navigator.userAgent)
  return (
    <>
      {!hasAmount(link) && (
        <TextField
          label="Сума, грн"
          className="pay-amount"
          inputMode="decimal"
          placeholder="0"
          autoFocus
          value={typedAmount}
          onChange={setAmount}
        />
      )}
      {!link.purpose && (
        <TextField
          label="Призначення (напр. номер замовлення)"
          maxLength={BANK_TEXT_LENGTH}
          placeholder={USUAL_PURPOSE}
          value={typedPurpose}
          onChange={setPurpose}
        />
      )}
      <BankAppChooser link={bankLink} device={device} />
      {bankLink && (
        <CollapsibleSection title="QR — оплатити з іншого телефона" defaultOpen={device === 'computer'}>
          <QrCode text={bankLink} label="QR для оплати" size={182} />
        </CollapsibleSection>
      )}
      <CollapsibleSection title="Реквізити вручну">
        <CopyRow label="Отримувач" value={link.receiver_name} />
        <CopyRow label="IBAN" value={link.receiver_iban} />
        <CopyRow label="ЄДРПОУ / РНОКПП" value={link.receiver_code} />
        {purpose && <CopyRow label="Призначення" value={purpose} />}
      </CollapsibleSection>
      <p className="pay-quiet pay-note">
        Гроші йдуть напряму на рахунок отримувача, без комісії Kordyx. Kordyx не перевіряє отримувача — перед оплатою
        звірте назву в банку.
        {link.paid === false && ' Статус «Оплачено» зʼявиться, щойно продавець отримає гроші.'}
      </p>
    </>
  )
}
