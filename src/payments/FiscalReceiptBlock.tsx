import { Fragment, type ReactNode, useEffect, useRef, useState } from 'react'
import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import { formatNumber } from '@/core/format'
import { canDo } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import { useShops } from '@/core/shop'
import { fulfillingShop, type OrderDetail } from '@/orders/order'
import { askForReceipt, ReceiptsChanged, saveExternalMark, useReceipts } from './receiptRuns'
import { ReceiptDialog } from './receipts/ReceiptDialog'
import { isPrepayOpen, type ReceiptMode, receiptBody } from './receipts/receipts'
import './FiscalReceiptBlock.css'

interface Props {
  orderPk: number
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

interface ReceiptsProps extends Omit<Props, 'orderPk'> {
  isVchasno: boolean
}
function Receipts({ order, bare, isVchasno }: ReceiptsProps) {
  const { receipts, work, unattached } = useReceipts(order)
  const { sale, returned, prepay, isExternal } = receipts
  const [dialog, setDialog] = useState<{ mode: ReceiptMode | null; opened: number }>({ mode: null, opened: 0 })
  /** The order may get a receipt from elsewhere while the dialog is open: then its question is out of date. */
  const decidedBy = useRef(receipts)
  const [problem, setProblem] = useState('')
  const isHere = useRef(true)
  useEffect(() => {
    isHere.current = true
    return () => {
      isHere.current = false
    }
  }, [])

  function open(mode: ReceiptMode) {
    setProblem('')
    decidedBy.current = receipts
    setDialog(({ opened }) => ({ mode, opened: opened + 1 }))
  }
  const close = () => setDialog((now) => ({ ...now, mode: null }))

  async function attempt(run: Promise<boolean>) {
    setProblem('')
    try {
      if (await run) close()
    } catch (failure) {
      const text = errorText(failure)
      setProblem(text)
      if (failure instanceof ReceiptsChanged) close()
      if (!isHere.current) showToast({ ok: false, title: `Чек замовлення #${order.id} не видано`, text, ms: 12_000 })
    }
  }
  function submit(form: string, amount: string) {
    if (!dialog.mode) return
    const body = receiptBody(dialog.mode, form, amount)
    if (!body) return setProblem('Вкажіть суму передоплати')
    void attempt(askForReceipt(order.id, dialog.mode, body, decidedBy.current))
  }
  const mark = (next: boolean) => attempt(saveExternalMark(order, next, receipts))

  const button = (text: string, onClick: () => void, title?: string) => (
    <button type="button" className="kx-btn" title={title} disabled={Boolean(work)} onClick={onClick}>
      {text}
    </button>
  )
  return (
    <div className="fiscal" data-bare={bare || undefined}>
      {sale ? (
        <>
          <p>
            <Facts parts={['Чек видано', sale.fiscal_code, taxLink(sale.tax_url)]} />
          </p>
          <div className="fiscal-buttons">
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
          <div className="fiscal-buttons">{button(work ? '…' : 'Зняти позначку', () => mark(false))}</div>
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
                  `Чек передоплати ${prepay.amount ? `${formatNumber(prepay.amount, 2)} грн` : ''}`,
                  prepay.fiscal_code,
                  taxLink(prepay.tax_url),
                ]}
              />
            </p>
          )}
          <div className="fiscal-buttons">
            <button
              type="button"
              className={bare ? 'kx-btn' : 'kx-btn primary'}
              title={
                order.marketplace === 'rozetka'
                  ? 'Чек сам прикріпиться до замовлення в Розетці — копіювати посилання не треба'
                  : undefined
              }
              disabled={Boolean(work)}
              onClick={() => open('issue')}
            >
              {work ? 'Створюю чек…' : isPrepayOpen(receipts) ? 'Чек післяплати (залишок)' : 'Виписати чек'}
            </button>
            {!prepay &&
              button(
                'Чек передоплати',
                () => open('prepay'),
                'Покупець вніс частину суми наперед — чек на передоплату, а решту закриє чек післяплати',
              )}
            {!prepay &&
              button(
                'Чек видано поза Kordyx',
                () => mark(true),
                'Чек уже пробили в кабінеті Prom чи на касі окремо — замовлення зникне з «Чекають чек», авточек його пропустить. У податкову нічого не надсилається.',
              )}
          </div>
        </>
      )}
      {problem && (
        <p className="fiscal-problem" role={dialog.mode ? undefined : 'alert'}>
          {problem}
        </p>
      )}
      {unattached && (
        <p className="fiscal-warning">Чек у ДПС видано, але прив'язка до Розетки не вдалась: {unattached}</p>
      )}
      <ReceiptDialog
        {...dialog}
        order={order}
        receipts={receipts}
        isBusy={Boolean(work)}
        problem={problem}
        onClose={close}
        onSubmit={submit}
      />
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
