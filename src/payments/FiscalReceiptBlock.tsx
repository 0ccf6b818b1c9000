import { Fragment, type ReactNode } from 'react'
import { sendEvent } from '@/core/events'
import { formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import { useShops } from '@/core/shop'
import { fulfillingShop, type OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { saveExternalMark } from './receiptData'
import { showProblem, unattachedText, useReceipts, useShowsOutcome } from './receiptRequests'
import { isPrepayOpen, type ReceiptMode } from './receipts'
import './FiscalReceiptBlock.css'

// Fetched with the block: its buttons show their question at once.
import('./ReceiptDialog').catch(() => {})

interface Props {
  order: OrderDetail
  /** In a row that has its own space around it. */
  bare?: boolean
}

/** The order's receipts with the tax service: issue, correct and return them. */
export default function FiscalReceiptBlock({ order, bare }: Props) {
  const shop = fulfillingShop(order, useShops().shops)
  if (!shop?.has_fiscal || !canDo('receipts')) return null
  return <Receipts key={order.id} order={order} bare={bare} isVchasno={shop.fiscal_provider === 'vchasno'} />
}

interface ReceiptsProps extends Props {
  isVchasno: boolean
}
function Receipts({ order, bare, isVchasno }: ReceiptsProps) {
  const { receipts, work, problem, unattached } = useReceipts(order)
  const { sale, returned, prepay, isExternal } = receipts
  useShowsOutcome(order.id)

  function open(mode: ReceiptMode) {
    showProblem(order.id, undefined)
    sendEvent('receipt-form', { orderId: order.id, mode })
  }
  const button = (text: string, onClick: () => void, title?: string) => (
    <Button title={title} disabled={Boolean(work)} onClick={onClick}>
      {text}
    </Button>
  )
  return (
    <div className="fiscal" data-bare={bare || undefined}>
      {sale ? (
        <>
          <p>
            <Facts parts={['Чек видано', sale.fiscal_code, taxLink(sale.tax_url)]} />
          </p>
          <div className="kx-buttons">
            {button(work === 'reissue' ? 'Перевиписую…' : 'Перевиписати', () => open('reissue'))}
            {button(
              work === 'return' ? 'Створюю…' : 'Чек повернення',
              () => open('return'),
              'Покупець повернув товар після оплати — чек повернення на весь чек',
            )}
          </div>
          {isVchasno && <small>Для друку відкрий чек</small>}
        </>
      ) : isExternal ? (
        <>
          <p>Чек видано поза Kordyx</p>
          <div className="kx-buttons">
            {button(work ? '…' : 'Зняти позначку', () => saveExternalMark(order, false))}
          </div>
        </>
      ) : (
        <>
          {returned && (
            <p>
              <Facts parts={['Повернення оформлено', returned.fiscal_code]} />
            </p>
          )}
          {prepay && (
            <p>
              <Facts
                parts={[
                  `Чек передоплати ${prepay.amount ? formatUah(prepay.amount, { unit: 'грн', digits: 'exact' }) : ''}`,
                  prepay.fiscal_code,
                  taxLink(prepay.tax_url),
                ]}
              />
            </p>
          )}
          <div className="kx-buttons">
            <Button
              kind={bare ? undefined : 'primary'}
              title={
                order.marketplace === 'rozetka'
                  ? 'Чек сам прикріпиться до замовлення в Розетці — копіювати посилання не треба'
                  : undefined
              }
              disabled={Boolean(work)}
              onClick={() => open('issue')}
            >
              {work ? 'Створюю чек…' : isPrepayOpen(receipts) ? 'Чек післяплати (залишок)' : 'Виписати чек'}
            </Button>
            {!prepay &&
              button(
                'Чек передоплати',
                () => open('prepay'),
                'Покупець вніс частину суми наперед — чек на передоплату, а решту закриє чек післяплати',
              )}
            {!prepay &&
              button(
                'Чек видано поза Kordyx',
                () => saveExternalMark(order, true),
                'Чек уже пробили в кабінеті Prom чи на касі окремо — замовлення зникне з «Чекають чек», авточек його пропустить. У податкову нічого не надсилається.',
              )}
          </div>
        </>
      )}
      <ErrorNote error={problem} />
      {unattached && <p className="fiscal-warning">{unattachedText(unattached)}</p>}
    </div>
  )
}

const taxLink = (address: string | null | undefined) => {
  const href = safeHref(address)
  return (
    href && (
      <a href={href} target="_blank" rel="noopener noreferrer">
        відкрити чек
      </a>
    )
  )
}
/** What is known, with dots between. */
const Facts = ({ parts }: { parts: ReactNode[] }) =>
  parts.filter(Boolean).map((part, position) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no other name
    <Fragment key={position}>
      {position > 0 && ' · '}
      {part}
    </Fragment>
  ))
