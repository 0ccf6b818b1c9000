import { Building2, Download, Send } from 'lucide-react'
import { useState } from 'react'
import { merged } from '@/core/merged'
import { canDo, canSeePage, NO_RIGHT_TEXT } from '@/core/rights'
import { isoToDmy } from '@/core/time'
import { useMayLeave } from '@/core/unsaved'
import { isMarketplace } from '@/core/vocab/channels'
import { fulfillingShopId, type OrderDetail } from '@/orders/order'
import { openRequisites } from '@/shops/openShops'
import { filledAnew, pickedArticles, useSellerGoods } from '@/stock/soldGoods'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { DateField } from '@/ui_kit/DateField'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Field, FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import {
  type B2bInvoiceContent,
  type B2bInvoiceDraft,
  b2bTotals,
  invoicePurpose,
  isForGoods,
  isForRest,
  paidAhead,
} from '../invoice'
import { NoSaleNote } from '../NoSaleNote'
import { readB2bDraft, useB2bDraft } from './b2bData'
import { type B2bForm, b2bMoney, contentOf, formOf, sellerOf, withProduct } from './b2bForm'
import { InvoiceRows } from './InvoiceRows'
import { PayerFields } from './PayerFields'
import { SellerLine } from './SellerLine'
import { type B2bActions, useB2bActions } from './useB2bActions'
import './b2b.css'

const ABOUT_QR = 'У PDF є QR: банк платника сам підставить суму й призначення.'
const ABOUT_CHAT =
  'PDF піде в чат цього замовлення (Prom, Telegram, Instagram, Viber). Розетка файли через свій API не приймає.'
const footnote = (order: OrderDetail | undefined) =>
  order
    ? `Номер рахунку = номер замовлення. Призначення платежу «${invoicePurpose(order.order_id)}» — коли гроші прийдуть на Monobank чи NovaPay, оплата замовлення позначиться сама. ${ABOUT_QR}`
    : `Рахунок збережеться в «Рахунки» з номером INV-… — звідти можна знову завантажити PDF і позначити «Оплату отримано». ${ABOUT_QR}`

/** What becomes of an order whose invoice has other rows. */
function gapText(sold: OrderDetail, content: B2bInvoiceContent): string {
  const { items, amount_total, marketplace } = sold
  const { total } = b2bTotals(content)
  const more = total - amount_total
  const isWhole = isForGoods(content, items)
  if (total === 0 || (isWhole && more <= 0) || isForRest({ amount: total }, sold)) return ''
  const advice = 'Фірма бере інше? Внесіть їй нове замовлення, а це скасуйте.'
  if (isWhole && !isMarketplace(marketplace))
    return `Коли фірма оплатить цей рахунок, замовлення коштуватиме ${b2bMoney(total)}. ${advice}`
  const order = isWhole ? 'Замовлення' : 'Тут не ті товари, що в замовленні: воно'
  const surplus = more > 0 ? `, і ${b2bMoney(more)} з цього рахунку будуть переплатою` : ''
  const rest = more < 0 ? ', а цей рахунок оплатить лише частину' : surplus
  return `${order} й далі коштує ${b2bMoney(amount_total)}${rest}. ${advice}`
}

/** An invoice to a legal person: of an order, or, without one, a new one in the list. */
export default function B2bInvoiceDialog({ order, onClose }: { order?: OrderDetail; onClose: () => void }) {
  const draft = useB2bDraft(order)
  const actions = useB2bActions()
  const [isUnsaved, setUnsaved] = useState(false)
  const since = draft.data?.date ? ` від ${isoToDmy(draft.data.date)}` : ''
  return (
    <Dialog
      icon={Building2}
      title="Рахунок для юрособи"
      subtitle={order ? `№ ${order.order_id}${since}` : 'Номер присвоїться автоматично'}
      maxWidth={560}
      zIndex={1500}
      isBusy={actions.isBusy}
      isDirty={isUnsaved}
      onClose={onClose}
    >
      {(close) => (
        <Loaded read={draft} failedText="Не вдалося завантажити замовлення">
          {(first) => (
            <InvoiceForm draft={first} order={order} actions={actions} onUnsaved={setUnsaved} onClose={close} />
          )}
        </Loaded>
      )}
    </Dialog>
  )
}

interface FormProps {
  draft: B2bInvoiceDraft
  order: OrderDetail | undefined
  actions: B2bActions
  onUnsaved: (isUnsaved: boolean) => void
  onClose: () => void
}
function InvoiceForm({ actions, onUnsaved, onClose, ...first }: FormProps) {
  const mayLeave = useMayLeave()
  const mayChat = canSeePage('chats') && canDo('chat_reply')
  const [{ order, draft, form }, setFilled] = useState(() => ({
    order: first.order,
    draft: first.draft,
    form: formOf(first.draft, Boolean(first.order)),
  }))
  const { seller, problem } = sellerOf(draft, form, Boolean(order))
  const { total, vat } = b2bTotals(contentOf(form))
  const gap = order && gapText(order, contentOf(form))
  const paid = order ? paidAhead(contentOf(form), order, order.items) : 0
  const sellers = draft.sellers ?? []
  const isAsking = useSellerGoods(form.shopId ?? undefined, pickedArticles(form.rows), (items) =>
    setFilled((known) => ({
      ...known,
      form: { ...known.form, rows: filledAnew(known.form.rows, items, withProduct) },
    })),
  )
  const isBlocked = actions.isBusy || isAsking || Boolean(problem)

  function change(part: Partial<B2bForm>, isFilledIn = false) {
    const next = { ...form, ...part }
    setFilled((known) => ({ ...known, form: { ...known.form, ...part } }))
    if (!isFilledIn && JSON.stringify(next) !== JSON.stringify(form)) onUnsaved(true)
  }
  /** Goods that nobody has touched here become those of the order as it is now, and so does who sells them. */
  async function follow(now: OrderDetail) {
    const fresh = await readB2bDraft(now)
    setFilled((known) => ({
      order: now,
      draft: fresh,
      form: merged(formOf(known.draft, true), known.form, formOf(fresh, true)).value,
    }))
  }
  const onMade = (now: OrderDetail) => setFilled((known) => ({ ...known, order: now }))
  function openSettings() {
    if (!mayLeave()) return
    onClose()
    openRequisites(order ? fulfillingShopId(order) : form.shopId)
  }
  async function download() {
    if (order) {
      if (await actions.downloadOfOrder({ order, form, follow, onMade })) onUnsaved(false)
    } else if (await actions.downloadNew(form)) onClose()
  }
  async function send() {
    if (order && (await actions.sendToChat({ order, form, follow, onMade }))) onUnsaved(false)
  }
  return (
    <>
      <div className="lg-body b2b-form" data-kept>
        {!order && (
          <NoSaleNote>
            Щоб продати товар юрособі, створіть замовлення й випишіть рахунок із його картки: «Оплата» → «Для юрособи».
          </NoSaleNote>
        )}
        {sellers.length > 1 && (
          <SelectField
            label="Постачальник (ФОП)"
            value={String(form.shopId)}
            options={sellers.map(({ shop_id, name, error }) => [
              String(shop_id),
              error ? `${name} — без реквізитів` : name,
            ])}
            onChange={(id) => change({ shopId: Number(id) })}
          />
        )}
        <SellerLine seller={seller} problem={problem} onOpenSettings={openSettings} />
        <PayerFields
          payer={form.payer}
          saved={draft.payers ?? []}
          onChange={(payer, isFilledIn) => change({ payer }, isFilledIn)}
        />
        <InvoiceRows
          rows={form.rows}
          shopId={order?.shop_id ?? form.shopId ?? undefined}
          onChange={(rows) => change({ rows })}
        />
        <FieldRow>
          <TextField
            label="Знижка, грн"
            inputMode="decimal"
            placeholder="0"
            value={form.discount}
            onChange={(discount) => change({ discount })}
          />
          <Field label="Оплатити до">
            {(control) => <DateField {...control} value={form.dueDate} onChange={(dueDate) => change({ dueDate })} />}
          </Field>
        </FieldRow>
        <p className="b2b-total">
          <b>Разом {b2bMoney(total)}</b>
          <span className="kx-hint">
            {seller?.vat_payer ? `у т.ч. ПДВ 20%: ${b2bMoney(vat)}` : 'Без ПДВ'}
            {paid > 0 && ` · уже сплачено ${b2bMoney(paid)}`}
          </span>
        </p>
        {gap && <Note tone="warning">{gap}</Note>}
        <p className="kx-hint">{footnote(order)}</p>
        <ErrorNote error={actions.error} />
        {actions.done && (
          <Note ref={bringIntoView} tone="positive">
            {actions.done}
          </Note>
        )}
      </div>
      <DialogFooter>
        {order && (
          <Button
            icon={Send}
            size="lg"
            disabled={isBlocked || !mayChat}
            title={mayChat ? ABOUT_CHAT : NO_RIGHT_TEXT}
            onClick={send}
          >
            {actions.isRunning('chat') ? 'Надсилаю…' : 'Надіслати в чат'}
          </Button>
        )}
        <Button icon={Download} size="lg" kind="primary" disabled={isBlocked} onClick={download}>
          {actions.isRunning('pdf') ? 'Готую PDF…' : 'Завантажити PDF'}
        </Button>
      </DialogFooter>
    </>
  )
}
