/*
 * Collects the goods, buyer, delivery and payment of a sale and sends them as one order. Lines
 * come from the item adder or from scanned codes, and the shop in force decides which offer they
 * are picked from. Submitting is blocked while scans or article lookups are still running. After
 * that the checks run first, then the question about doubtful orders, and only then the write. A
 * successful write refreshes the catalogue's data, shows a toast and tells the parent to take the
 * dialog away.
 */
import { ShoppingBag } from 'lucide-react'
import { useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { formatUah } from '@/core/format'
import { handOff } from '@/core/handoff'
import { isSameValue } from '@/core/merged'
import { withOneCode } from '@/core/phoneEntry'
import { canSeePage } from '@/core/rights'
import { useShops } from '@/core/shop'
import { tapFeedback } from '@/core/sound'
import { useStockPlaces } from '@/core/stockPlaces'
import { useIsGone } from '@/core/useIsGone'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import { useNewOrder } from '@/payments/newOrder'
import { useTtnNames } from '@/stock/parcelData'
import { findSellable } from '@/stock/sellableData'
import { findScanned, useSellerGoods } from '@/stock/soldGoods'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { ShopField } from '@/ui_kit/ShopField'
import { refreshAfterOrder } from './catalogueData'
import {
  articlesToAsk,
  catalogueOptions,
  HALF_ADDRESS_TEXT,
  knownBuyer,
  linesSoldAs,
  type ManualOrderLine,
  type ManualOrderPrefill,
  type ManualOrderRequest,
  notAddedText,
  offerOf,
  orderItems,
  orderPieces,
  orderTotal,
  partPrepaid,
  sellingShopId,
  withScanned,
} from './manualOrder'
import type { ManualProductRecord } from './manualProduct'
import { ItemAdder } from './order/ItemAdder'
import { type Delivery, NpDeliveryPicker } from './order/NpDeliveryPicker'
import { OrderLines } from './order/OrderLines'
import { type Payment, PaymentFields } from './order/PaymentFields'
import { useDoubts } from './useDoubts'
import './order/order.css'

/**
 * Derived from the request type, so the fields of the form and those that are sent can't drift
 * apart.
 */
type Buyer = ManualOrderRequest['customer']

/** The page below doesn't show orders: whoever sees no sign of his would type it again. */
function tellCreated(phone: string) {
  // The phone goes along as the search text `q`, and moving to the orders page is the callback.
  const show = () => handOff('open-order', { q: phone }, () => location.assign('#orders/all'))
  // Without the right to see orders the toast carries no button, since it would lead to a page
  // closed to this user.
  const action = canSeePage('orders') ? { label: 'Показати', run: show } : undefined
  showToast({ ok: true, title: 'Замовлення створено', action })
}

interface Props {
  /** The own catalogue; empty while it is being read. */
  products: readonly ManualProductRecord[]
  /**
   * The first item name, buyer and address are taken from it once, at mount, so later changes to
   * them go unnoticed. The shop, note and thread id are read from it afresh whenever they are
   * needed.
   */
  prefill?: ManualOrderPrefill
  onClose: () => void
  /** Whoever hears it takes the dialog away. */
  onCreated: () => void
}

/** Records a sale that was agreed in a chat or on the phone. Mount it while it is open. */
export default function NewManualOrderDialog({ products, prefill, onClose, onCreated }: Props) {
  const { fallText } = useStockPlaces()
  const [lines, setLines] = useState<readonly ManualOrderLine[]>([])
  // A prefilled item is only search text, not a line: the user still has to add it. Just the first
  // item of the prefill is used.
  const [nextItem, setNextItem] = useState(prefill?.items?.[0]?.name ?? '')
  // Kept without a setter as the starting point: `isDirty` compares the present delivery with it,
  // so a prefilled address alone doesn't count as an unsaved change.
  const [known] = useState<{ buyer: Buyer; delivery: Delivery }>(() => ({
    buyer: knownBuyer(prefill),
    delivery: { address: prefill?.address ?? '', place: null, town: '' },
  }))
  const [buyer, setBuyer] = useState(known.buyer)
  const [delivery, setDelivery] = useState(known.delivery)
  const [payment, setPayment] = useState<Payment>({ choice: 'cod', prepaid: '' })
  const writing = useWrite({ staysBusy: true, otherwise: 'Помилка створення' })
  const { error, setError } = writing
  const { shops = [] } = useShops()
  const [chosenShop, setChosenShop] = useState<number>()
  // Only where nobody else tells it, it is the one whose goods they are.
  const toldShop = chosenShop || prefill?.shop_id || Number(getActiveShopId())
  // The first truthy id wins: the user's choice, the prefill, the active shop, then the shop found
  // from the lines. With `||` both 0 and NaN fall through, so a missing or unreadable active shop
  // id leaves the decision to the lines; 0 is left when nobody tells.
  const shopId = toldShop || sellingShopId(lines, products) || 0
  const names = useTtnNames().data?.items ?? {}
  const offer = offerOf(shopId, catalogueOptions(products, names), names)
  // Looks up the articles of lines already added and rewrites those lines when the goods arrive.
  // The updater works on the latest lines, so one added during the lookup isn't lost, and
  // `isAsking` holds back submitting until then.
  const isAsking = useSellerGoods(shopId, articlesToAsk(lines, offer), (items) =>
    setLines((known) => linesSoldAs(known, offer.ofStock(items))),
  )
  /** Codes whose goods are still being searched: they would be missing from the order. */
  const [codesOpen, setCodesOpen] = useState(0)
  const makeOrder = useNewOrder(writing, shopId, lines.length > 0)
  const { isLooking, isMeant } = useDoubts(shopId)
  const isGone = useIsGone()
  const total = orderTotal(lines)
  // Makes the value and change handler that are spread into a text field. `mended` corrects the
  // text before it is stored; the phone passes `withOneCode`, while the names are kept as typed.
  const buyerField = (name: keyof Buyer, mended = (typed: string) => typed) => ({
    value: buyer[name],
    onChange: (typed: string) => setBuyer({ ...buyer, [name]: mended(typed) }),
  })

  // The counter goes up before the search and down after it, and submitting waits for 0. A plain
  // flag would fail with overlapping scans: two codes make 2, the first answer leaves 1, and the
  // form stays blocked until the second one arrives. A failed search becomes undefined, so the
  // counter still comes down.
  async function handleScan(code: string) {
    setCodesOpen((open) => open + 1)
    const item = await findScanned(code, (text) => findSellable(text, 5, shopId)).catch(() => undefined)
    setCodesOpen((open) => open - 1)
    // Exactly one option becomes a line. None or several send the code to the search text: "чай"
    // and the code 482 give "чай 482", and a code already contained in that text isn't appended
    // again.
    const [option, ...others] = item ? offer.ofStock([item]) : []
    // What names nothing, or the goods of two ФОПи, is for the list, beside what waits there already.
    if (option && others.length === 0) setLines((known) => withScanned(known, option))
    else setNextItem((waiting) => (waiting.includes(code) ? waiting : `${waiting} ${code}`.trim()))
  }
  // The checks stop at the first problem and show only that one. Nothing is sent before all of
  // them pass.
  async function handleSubmit() {
    tapFeedback()
    // Text still waiting in the item search can stop the order, because it would otherwise be left
    // out without a word.
    const notAdded = notAddedText(nextItem)
    if (notAdded) return setError(notAdded)
    if (lines.length === 0) return setError('Додайте хоча б один товар')
    // The request has no field for the town, only the address and the place, so a town still
    // standing here would be dropped.
    if (delivery.town.trim()) return setError(HALF_ADDRESS_TEXT)
    // Undefined means that no part payment was chosen and is let through; null means a sum that
    // can't be accepted. With a total of 500 the message asks for more than 0 and less than 500.
    const prepaid = payment.choice === 'part' ? partPrepaid(payment.prepaid, total) : undefined
    if (prepaid === null) return setError('Вкажіть суму передоплати — більше 0 і менше суми замовлення')
    const order = {
      shop_id: shopId,
      customer: { first_name: buyer.first_name.trim(), last_name: buyer.last_name.trim(), phone: buyer.phone.trim() },
      address: delivery.address.trim(),
      items: orderItems(lines),
      payment_option: PAYMENT_OPTIONS[payment.choice],
      prepaid,
      np_place: delivery.place ?? undefined,
      thread_id: prefill?.thread_id,
    }
    // A "no" to the question ends here with the form untouched, so the user can correct it and
    // submit again.
    if (!(await isMeant(lines, order))) return
    if (!(await makeOrder(order))) return
    // Not awaited: the order already exists, and a slow refresh shouldn't hold up the message or
    // the closing.
    void refreshAfterOrder()
    tellCreated(order.customer.phone)
    // The dialog may have been unmounted during the awaits above. The toast is still shown then,
    // but the parent isn't told to close a dialog that has already gone.
    if (!isGone.current) onCreated()
  }

  return (
    <FormDialog
      isFinal
      icon={ShoppingBag}
      title="Нове замовлення"
      subtitle={`Товари з Каталогу або Складу — ${fallText}`}
      maxWidth={560}
      zIndex={1400}
      submitLabel="Створити"
      busyLabel="Створення…"
      canSubmit={!isAsking && codesOpen === 0}
      isBusy={isLooking || writing.isBusy}
      isDirty={lines.length > 0 || !isSameValue(delivery, known.delivery)}
      error={error}
      actions={
        lines.length > 0 && (
          <p className="mo-total">
            Разом: <b>{formatUah(total, { digits: 'exact' })}</b> · {orderPieces(lines)} шт
          </p>
        )
      }
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      {prefill?.note && (
        <Note tone="info">
          <b>З розмови: </b>
          {prefill.note}
        </Note>
      )}
      <ItemAdder
        offer={offer}
        shopId={shopId}
        text={nextItem}
        onText={setNextItem}
        onAdd={(line) => setLines((known) => [...known, line])}
        onScan={handleScan}
      />
      <OrderLines lines={lines} onChange={setLines} />
      <FieldRow>
        <TextField label="Ім'я" placeholder="Ім'я" {...buyerField('first_name')} />
        <TextField label="Прізвище" placeholder="Прізвище" {...buyerField('last_name')} />
      </FieldRow>
      <TextField label="Телефон" placeholder="+380…" type="tel" {...buyerField('phone', withOneCode)} />
      <NpDeliveryPicker delivery={delivery} onChange={setDelivery} />
      <ShopField shops={shops} value={shopId} onChange={setChosenShop} />
      <PaymentFields payment={payment} total={total} onChange={setPayment} />
    </FormDialog>
  )
}
