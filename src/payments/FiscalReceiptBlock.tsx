import { Fragment, type ReactNode } from 'react'
import { sendEvent } from '@/core/events'
import { formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import { useShops } from '@/core/shop'
import { fulfillingShop, isReceiptToReturn, type OrderDetail, orderFacts } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { saveExternalMark } from './receiptData'
import { showProblem, unattachedText, useReceipts, useShowsOutcome } from './receiptRequests'
import { isPrepayOpen, outdatedText, type ReceiptMode, type Receipts } from './receipts'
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
  return <OrderReceipts key={order.id} order={order} bare={bare} isVchasno={shop.fiscal_provider === 'vchasno'} />
}

function OrderReceipts({ order, bare, isVchasno }: Props & { isVchasno: boolean }) {
  const { receipts, work, problem, unattached } = useReceipts(order)
  useShowsOutcome(order.id)
  return (
    <div className="fiscal" data-bare={bare || undefined}>
      {receipts.sale ? (
        <Issued order={order} receipts={receipts} work={work} isVchasno={isVchasno} />
      ) : receipts.isExternal ? (
        <IssuedElsewhere order={order} work={work} />
      ) : (
        <ToIssue order={order} receipts={receipts} work={work} bare={bare} />
      )}
      <ErrorNote error={problem} />
      {unattached && <p className="fiscal-warning">{unattachedText(unattached)}</p>}
    </div>
  )
}

interface StateProps extends Pick<ReturnType<typeof useReceipts>, 'work'> {
  order: OrderDetail
}
function openForm(orderId: number, mode: ReceiptMode) {
  showProblem(orderId, undefined)
  sendEvent('receipt-form', { orderId, mode })
}

interface IssuedProps extends StateProps {
  receipts: Receipts
  isVchasno: boolean
}
function Issued({ order, receipts, work, isVchasno }: IssuedProps) {
  const { sale } = receipts
  const isFallen = isReceiptToReturn(order)
  const outdated = outdatedText(receipts, order)
  return (
    <>
      <p>
        <Facts parts={['Чек видано', sale?.fiscal_code, taxLink(sale?.tax_url)]} />
      </p>
      {isFallen && <p>{STILL_VALID}</p>}
      {outdated && <p>{outdated}</p>}
      <div className="kx-buttons">
        {!isFallen && (
          <Button
            kind={outdated ? 'primary' : undefined}
            disabled={Boolean(work)}
            onClick={() => openForm(order.id, 'reissue')}
          >
            {work === 'reissue' ? 'Перевиписую…' : 'Перевиписати'}
          </Button>
        )}
        <ReturnButton order={order} work={work} />
      </div>
      {isVchasno && <small>Для друку відкрий чек</small>}
    </>
  )
}

const STILL_VALID = 'Продажу вже немає, а для податкової чек ще діє.'

const ReturnButton = ({ order, work }: StateProps) => (
  <Button
    kind={isReceiptToReturn(order) ? 'primary' : undefined}
    title="Покупець отримав гроші назад — чек повернення на весь чек"
    disabled={Boolean(work)}
    onClick={() => openForm(order.id, 'return')}
  >
    {work === 'return' ? 'Створюю…' : 'Чек повернення'}
  </Button>
)

function IssuedElsewhere({ order, work }: StateProps) {
  return (
    <>
      <p>Чек видано поза Kordyx</p>
      <div className="kx-buttons">
        <Button disabled={Boolean(work)} onClick={() => saveExternalMark(order, false)}>
          {work ? '…' : 'Зняти позначку'}
        </Button>
      </div>
    </>
  )
}

interface ToIssueProps extends StateProps, Pick<Props, 'bare'> {
  receipts: Receipts
}
function ToIssue({ order, receipts, work, bare }: ToIssueProps) {
  const { returned, prepay } = receipts
  const isOver = prepay !== null && orderFacts(order).isUnsold
  const prepaid = prepay?.amount ? formatUah(prepay.amount, { unit: 'грн', digits: 'exact' }) : ''
  return (
    <>
      {order.has_fiscal_external && <p>Чек видала Розетка автоматично</p>}
      {returned && (
        <p>
          <Facts parts={['Повернення оформлено', returned.fiscal_code]} />
        </p>
      )}
      {prepay && (
        <p>
          <Facts parts={[`Чек передоплати ${prepaid}`, prepay.fiscal_code, taxLink(prepay.tax_url)]} />
        </p>
      )}
      {isOver && isReceiptToReturn(order) && <p>{STILL_VALID}</p>}
      <div className="kx-buttons">
        {!isOver && (
          <Button
            kind={bare ? undefined : 'primary'}
            title={
              order.marketplace === 'rozetka'
                ? 'Чек сам прикріпиться до замовлення в Розетці — копіювати посилання не треба'
                : undefined
            }
            disabled={Boolean(work)}
            onClick={() => openForm(order.id, 'issue')}
          >
            {work ? 'Створюю чек…' : isPrepayOpen(receipts) ? 'Чек післяплати (залишок)' : 'Виписати чек'}
          </Button>
        )}
        {prepay && <ReturnButton order={order} work={work} />}
        {!prepay && (
          <>
            <Button
              title="Покупець вніс частину суми наперед — чек на передоплату, а решту закриє чек післяплати"
              disabled={Boolean(work)}
              onClick={() => openForm(order.id, 'prepay')}
            >
              Чек передоплати
            </Button>
            <Button
              title="Чек уже пробили в кабінеті Prom чи на касі окремо — замовлення зникне з «Чекають чек», авточек його пропустить. У податкову нічого не надсилається."
              disabled={Boolean(work)}
              onClick={() => saveExternalMark(order, true)}
            >
              Чек видано поза Kordyx
            </Button>
          </>
        )}
      </div>
    </>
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
