import { Check, X } from 'lucide-react'
import { errorText, isOffline } from '@/core/api/failures'
import { useOutage } from '@/core/api/useOutage'
import { RetryButton } from '@/ui_kit/RetryButton'
import { type PaymentLinkRecord, shownAmount } from './paymentLink'
import { usePaymentLink } from './paymentLinkData'
import { PaymentWays } from './public/PaymentWays'
import { PublicFrame } from './public/PublicFrame'
import { hasAmount } from './public/payment'
import { usePublicPageHead } from './public/usePublicPageHead'
import './PublicPaymentPage.css'

/** What a buyer sees behind a payment link. */
export default function PublicPaymentPage({ code }: { code: string }) {
  usePublicPageHead('Оплата — Kordyx')
  useOutage()
  const { data: link, error, mutate } = usePaymentLink(code)
  return (
    <PublicFrame className="pay-buyer">
      {link && <LinkCard link={link} />}
      {!link && !error && <p className="pay-quiet pay-centered">Завантаження…</p>}
      {!link && error && (
        <div className="pay-card pay-centered" role="alert">
          {errorText(error, 'Посилання не знайдено')}
          {(isOffline(error) || error.status >= 500) && <RetryButton size="lg" onRetry={() => mutate()} />}
        </div>
      )}
      <a className="pay-quiet pay-made-in" href="/iban">
        Створено в Kordyx
      </a>
    </PublicFrame>
  )
}

const LinkCard = ({ link }: { link: PaymentLinkRecord }) => (
  <div className="pay-card">
    <header className="pay-centered">
      <p className="pay-quiet">Оплата на рахунок</p>
      <h1>{link.receiver_name}</h1>
      {hasAmount(link) && <p className="pay-sum">{shownAmount(link.amount)}</p>}
      {link.purpose && <p className="pay-quiet">{link.purpose}</p>}
      {typeof link.paid === 'boolean' && (
        <p className="pay-state" role="status" data-paid={link.paid}>
          {link.paid ? <Check size={15} /> : <X size={15} />}
          {link.paid ? 'Оплачено' : 'Не оплачено'}
        </p>
      )}
    </header>
    {link.paid ? (
      <p className="pay-centered">Продавець отримав оплату. Платити ще раз не потрібно.</p>
    ) : (
      <PaymentWays link={link} />
    )}
  </div>
)
