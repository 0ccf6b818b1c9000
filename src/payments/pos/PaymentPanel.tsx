import { Banknote, CreditCard, QrCode as QrIcon } from 'lucide-react'
import { useEffect } from 'react'
import { refreshKeys } from '@/core/api/reads'
import { decimalComma, formatUah } from '@/core/format'
import { POS_PAYMENT_METHODS } from '@/core/vocab/paymentForms'
import { openRequisites } from '@/shops/openShops'
import { Button } from '@/ui_kit/Button'
import { TextField } from '@/ui_kit/Field'
import { GlassTabBar } from '@/ui_kit/GlassTabBar'
import { Note } from '@/ui_kit/Note'
import { QrCode } from '@/ui_kit/QrCode'
import { SettingsLink } from '@/ui_kit/SettingsLink'
import type { NextSale } from './useNextSale'
import type { TransferLink } from './useTransferLink'

const ICONS = { cash: <Banknote size={15} />, card: <CreditCard size={15} />, iban: <QrIcon size={15} /> }
const METHOD_TABS = POS_PAYMENT_METHODS.map((method) => ({ ...method, icon: ICONS[method.key] }))

export function PaymentPanel({ next, transfer }: { next: NextSale; transfer: TransferLink }) {
  const { method, fill, totals, shop } = next
  return (
    <>
      <GlassTabBar
        variant="segment"
        ariaLabel="Спосіб оплати"
        items={METHOD_TABS}
        activeIndex={POS_PAYMENT_METHODS.findIndex(({ key }) => key === method)}
        onSelect={(index) => fill({ method: POS_PAYMENT_METHODS[index]?.key ?? method })}
      />
      {method === 'cash' && <CashPayment next={next} />}
      {method === 'iban' && <TransferPayment transfer={transfer} total={totals.total} shopId={shop?.id} />}
    </>
  )
}

const CashPayment = ({ next: { fields, fill, totals, changeDue } }: { next: NextSale }) => (
  <>
    <TextField
      label="Отримано готівкою"
      inputMode="decimal"
      placeholder={decimalComma(totals.total)}
      value={fields.received}
      onChange={(received) => fill({ received })}
    />
    {changeDue !== null && (
      <p className="pos-figure" data-short={changeDue < 0 || undefined}>
        Решта
        <b>
          {changeDue < 0
            ? `не вистачає ${formatUah(-changeDue, { digits: 'exact' })}`
            : formatUah(changeDue, { digits: 'exact' })}
        </b>
      </p>
    )}
  </>
)

interface TransferProps {
  transfer: TransferLink
  total: number
  shopId: number | undefined
}
function TransferPayment({ transfer, total, shopId }: TransferProps) {
  // A till stays open for days, and the ФОП may have another account by now.
  useEffect(() => void refreshKeys('/api/shops'), [])
  const { receiver, bank_link, url } = transfer
  if (!receiver)
    return (
      <Note tone="warning">
        Щоб показати покупцю QR, заповніть реквізити ФОП (назва, ЄДРПОУ/РНОКПП, IBAN).{' '}
        <SettingsLink onClick={() => openRequisites(shopId)}>Заповнити в Налаштуваннях →</SettingsLink>
      </Note>
    )
  const { receiver_name: name, receiver_iban: iban } = receiver
  return (
    <>
      <div className="pos-transfer">
        {bank_link && <QrCode text={bank_link} label="QR для оплати" size={144} />}
        <div>
          <p>
            Покупець сканує QR у застосунку свого банку — сума <b>{formatUah(total, { digits: 'exact' })}</b> і
            реквізити підставляться самі.
          </p>
          <p className="kx-hint">
            {name} · {iban.slice(0, 6)}…{iban.slice(-4)}
          </p>
          <Button disabled={transfer.isBusy} onClick={transfer.sharePaymentLink}>
            {transfer.label}
          </Button>
        </div>
      </div>
      {url && <p className="kx-hint pos-link">{url}</p>}
    </>
  )
}
