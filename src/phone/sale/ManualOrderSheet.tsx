/*
 * Puts a sale together and sends it, either over the counter or with a buyer and a delivery.
 * GoodsPicker feeds the lines; the shop they belong to decides the offer, and the seller's stock
 * then corrects the lines. On submit the input is checked first, then doubts are put to the user,
 * then the order is written, and only after that are the sales refreshed and the caller told.
 * Scans and submit keep out of each other's way: a pending scan disables the button, and a sale
 * under way turns scans down.
 */
import { useState } from 'react'
import {
  articlesToAsk,
  HALF_ADDRESS_TEXT,
  knownBuyer,
  linesSoldAs,
  type ManualOrderLine,
  type ManualOrderPrefill,
  notAddedText,
  orderItems,
  orderPieces,
  orderTotal,
  priceMark,
  sellingShopId,
  shortOf,
} from '@/catalogue/manualOrder'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { useDoubts } from '@/catalogue/useDoubts'
import { useWrite } from '@/core/api/useWrite'
import { atFirstClick } from '@/core/doublePress'
import { formatUah } from '@/core/format'
import { withOneCode } from '@/core/phoneEntry'
import { useIsGone } from '@/core/useIsGone'
import { useNewOrder } from '@/payments/newOrder'
import { useSellerGoods } from '@/stock/soldGoods'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton } from '../controls'
import { usePhone } from '../main/phoneContext'
import { NpPlacePicker, useNpPlace } from '../screen_kit/NpPlacePicker'
import { Caption, RemoveButton, TextField, tap } from '../screen_kit/pieces'
import { ShopPicker, useMakingShop } from '../screen_kit/ShopPicker'
import { useAwaited } from '../screen_kit/useAwaited'
import { GoodsPicker } from './GoodsPicker'
import { saleAddress } from './saleAddress'
import { refreshSales, useOffer } from './saleData'
import './sale.css'

interface Props {
  products: readonly ManualProductRecord[]
  onClose: () => void
  onCreated: () => void
  /** A sale over the counter: only the goods are asked for. */
  instant?: boolean
  /**
   * The conversation that the sale comes from: its buyer fills the form at the start, and its
   * thread_id goes along with the order.
   */
  prefill?: Pick<ManualOrderPrefill, 'thread_id' | 'shop_id' | 'name' | 'phone'> | null
}

export function ManualOrderSheet({ products, onClose, onCreated, instant = false, prefill }: Props) {
  const [lines, setLines] = useState<ManualOrderLine[]>([])
  // Lives here and not in the picker, because submit has to know of goods that were typed but
  // never added.
  const [nextItem, setNextItem] = useState('')
  // Worked out once and kept: isDirty compares buyer with this very object, and a new one at each
  // render would make an untouched form look changed.
  const [known] = useState(() => knownBuyer(prefill ?? undefined))
  const [buyer, setBuyer] = useState(known)
  const [inWords, setInWords] = useState('')
  const place = useNpPlace()
  const writing = useWrite({ staysBusy: true })
  const { error, setError } = writing
  // Second in line for the shop: one given by the prefill goes before it, and the shop of the
  // lines' goods comes after it.
  const shownId = usePhone().entry.id
  // With all ФОПи in view it belongs to the one whose goods they are: the server knows.
  const shop = useMakingShop(prefill?.shop_id || shownId || sellingShopId(lines, products) || 0)
  // 0 stands for no shop yet; as undefined it leaves the choice open instead of naming a shop 0.
  const shop_id = shop.shopId || undefined
  const offer = useOffer(shop_id, products)
  // The answer may come after more lines were added, so it is applied to the current ones. The
  // inner known is those lines, not the buyer above. The button waits while isAsking.
  const isAsking = useSellerGoods(shop_id, articlesToAsk(lines, offer), (items) =>
    setLines((known) => linesSoldAs(known, offer.ofStock(items))),
  )
  const makeOrder = useNewOrder(writing, shop_id, lines.length > 0)
  const { isLooking, isMeant } = useDoubts(shop_id)
  // The body is inert and the picker closed for as long as this holds, so the lines can't change
  // between the question about doubts and the write.
  const isBusy = isLooking || writing.isBusy
  const isGone = useIsGone()
  const { isAwaiting, awaiting } = useAwaited()
  // A typed change makes a new buyer object, so text that was typed and taken back still counts. A
  // pending scan counts too, since it may yet bring a line.
  const isDirty = lines.length > 0 || isAwaiting || buyer !== known || place.city !== null || inWords !== ''
  const isFound = !place.cities.error && !place.branches.error
  // Words are the way out when the search for cities or branches fails. Once something is typed
  // the field stays, even if the search recovers; choosing a branch hides it.
  const takesWords = !place.branch && (!isFound || inWords !== '')

  async function submit() {
    // Goes before the check for no lines: whoever typed a product and forgot to add it should hear
    // about that, not that the order is empty.
    const notAdded = notAddedText(nextItem)
    if (notAdded) return setError(notAdded)
    if (lines.length === 0) return setError('Додайте хоча б один товар')
    // Only null stops the sale, as the sign of an address begun and not finished. An instant sale
    // draws no address fields, so place and inWords are still as they began.
    const address = saleAddress(place, inWords)
    if (address === null) return setError(HALF_ADDRESS_TEXT)
    const customer = {
      first_name: buyer.first_name.trim(),
      last_name: buyer.last_name.trim(),
      phone: buyer.phone.trim(),
    }
    const { city, branch } = place
    // An address alone names no carrier: automations and rules would take it for another delivery.
    const np_place = city &&
      branch && { city_ref: city.ref, city_name: city.name, warehouse_ref: branch.ref, warehouse_name: branch.name }
    // np_place is filled only when both a city and a branch are chosen; otherwise its null becomes
    // undefined.
    const order = {
      shop_id,
      customer,
      address,
      np_place: np_place ?? undefined,
      items: orderItems(lines),
      instant,
      thread_id: prefill?.thread_id,
    }
    // Asked before anything is written. A no leaves the sheet open with all that was entered.
    if (!(await isMeant(lines, order))) return
    // A write that fails ends here, so neither the refresh nor onCreated tells of a sale that
    // wasn't made.
    if (!(await makeOrder(order))) return
    void refreshSales()
    // The sheet may have been closed during the waits. The sales are refreshed all the same, but
    // onCreated would then act on a screen that has moved on.
    if (!isGone.current) onCreated()
  }

  // The button stays enabled without goods: submit then says in words what is missing, and the
  // error appears right above it.
  const footer = (
    <div className="ph-stack ph-grow">
      <ErrorNote error={error} />
      {lines.length > 0 && (
        <b className="pw-sale-total">
          Разом: {formatUah(orderTotal(lines), { digits: 'exact' })} · {orderPieces(lines)} шт
        </b>
      )}
      <PrimaryButton disabled={isBusy || isAwaiting || isAsking} onClick={tap(submit)}>
        {isBusy ? '…' : instant ? 'Продати' : 'Створити'}
      </PrimaryButton>
    </div>
  )
  return (
    <BottomSheet
      title={instant ? 'Швидкий продаж' : 'Нове замовлення'}
      isTall
      onClose={onClose}
      isBusy={isBusy}
      isDirty={isDirty}
      footer={footer}
    >
      <div className="pw-stack" inert={isBusy}>
        <GoodsPicker
          products={products}
          offer={offer}
          shopId={shop_id}
          text={nextItem}
          onText={setNextItem}
          onLines={setLines}
          onAwaiting={awaiting}
          isClosed={isBusy}
        />
        {lines.map((line, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same goods may stand twice, and a line keeps no state
          <SaleLine key={at} line={line} lines={lines} onRemove={() => setLines(lines.filter((one) => one !== line))} />
        ))}
        <ShopPicker {...shop} />
        {!instant && (
          <>
            <div className="ph-two">
              <TextField
                label="Ім'я"
                placeholder="Ім'я"
                value={buyer.first_name}
                onChange={(first_name) => setBuyer({ ...buyer, first_name })}
              />
              <TextField
                label="Прізвище"
                placeholder="Прізвище"
                value={buyer.last_name}
                onChange={(last_name) => setBuyer({ ...buyer, last_name })}
              />
            </div>
            <TextField
              label="Телефон"
              type="tel"
              placeholder="+380…"
              value={buyer.phone}
              onChange={(typed) => setBuyer({ ...buyer, phone: withOneCode(typed) })}
            />
            <NpPlacePicker
              place={place}
              cityLabel="Місто (Нова Пошта)"
              cityFailure="NP API не налаштовано для цього ФОПа — додай ключ у Налаштуваннях, або впиши адресу словами нижче"
              branchFailure="Не вдалось пошукати відділення"
            />
            {takesWords && (
              <TextField
                label="Або впиши адресу словами"
                placeholder="Місто, № відділення"
                value={inWords}
                onChange={setInWords}
              />
            )}
          </>
        )}
      </div>
    </BottomSheet>
  )
}

interface LineProps {
  line: ManualOrderLine
  /** Of the whole order. */
  lines: readonly ManualOrderLine[]
  /**
   * Rows are keyed by their place, so after a removal the next line takes over the same button. A
   * double press must therefore count once, or it would remove two lines.
   */
  onRemove: () => void
}
function SaleLine({ line, lines, onRemove }: LineProps) {
  // Compared with null because 0 is a real answer: with nothing left the row must still say so.
  const left = shortOf(line, lines)
  // A price below the expected one is marked in red, another difference in a muted tone; without a
  // mark nothing is drawn.
  const mark = priceMark(line)
  return (
    <div className="ph-row pw-sale-line pw-wrapping">
      <Caption title={line.label}>
        {line.qty} × {formatUah(line.price, { digits: 'rate' })}{' '}
        {left !== null && <span data-ink="red">на складі {left} </span>}
        {mark && <span data-ink={mark.isLower ? 'red' : 'muted'}>{mark.text}</span>}
      </Caption>
      <RemoveButton label="Прибрати" onClick={atFirstClick(tap(onRemove))} />
    </div>
  )
}
