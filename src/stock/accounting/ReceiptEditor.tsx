/*
 * Draws the form for goods received from a supplier and posts it. The draft belongs to the parent:
 * each edit goes up as a function of the current draft, and only the key of the last added line
 * and the scan listener are kept here. Keys pressed in the fields bubble to one handler, which
 * tells a scanned code from an Enter that opens a new line and from an ordinary Enter. Posting
 * turns the draft into a receipt, asks about a possible duplicate, sends it, waits for the
 * announced goods to be taken off, and then hands the answer to the parent.
 */
import { Plus, X } from 'lucide-react'
import { type KeyboardEvent, useId, useState } from 'react'
import type { Write } from '@/core/api/useWrite'
import { decimalComma } from '@/core/format'
import { selectIfActive } from '@/core/selectAtOnce'
import { kyivToday } from '@/core/time'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { Field, TextField } from '@/ui_kit/Field'
import { IconButton } from '@/ui_kit/IconButton'
import { AmountField } from '@/ui_kit/NumberFields'
import { strayCodes } from '@/ui_kit/strayCodes'
import { scanInto, typeInto } from '@/ui_kit/useCaughtCodes'
import { AnnouncedNote } from '../AnnouncedNote'
import {
  BLANK_RECEIPT_LINE,
  bookMoney,
  lineSum,
  MOST_RECEIPT_LINES,
  type PostedReceipt,
  type ReceiptLineForm,
  readReceiptForm,
  receiptTotal,
} from '../accounting'
import { useAnnounced } from '../announced'
import { keyed, withChange, without } from '../keyedRows'
import { FigureInput } from '../pieces'
import { SellableSkuPicker } from '../SellableSkuPicker'
import { onlyAmount, parseWhole, pickedPrice } from '../typed'
import { isReceiptMeant, postReceipt, useSuppliers } from './accountingData'

/**
 * The key tells lines apart in withChange, without and React's list, since two lines may hold the
 * same article or both be blank.
 */
const blankLine = () => keyed(BLANK_RECEIPT_LINE)
/**
 * A function and not a constant, so that a new draft starts with a newly keyed line. An empty
 * docDate stands for today.
 */
export const blankReceipt = () => ({
  supplier: '',
  docNo: '',
  docDate: '',
  delivery: '',
  lines: [blankLine()],
})
type Draft = ReturnType<typeof blankReceipt>

/**
 * Tells whether the draft holds anything typed. Spaces alone don't count, so a supplier of two
 * spaces gives false, while a quantity of "3" on one line gives true. A date counts once it
 * differs from today, because today is stored as an empty string.
 */
export const hasText = ({ supplier, docNo, docDate, delivery, lines }: Draft) =>
  [supplier, docNo, docDate, delivery, ...lines.flatMap(({ sku, qty, price }) => [sku, qty, price])].some((text) =>
    text.trim(),
  )

interface Props {
  draft: Draft
  posting: Write
  /**
   * Takes a function from the current draft to the next one. One key event can cause several
   * changes, such as restoring a field and adding a line, and each must build on the one before,
   * not on the last render.
   */
  onChange: (change: (draft: Draft) => Draft) => void
  onPosted: (posted: PostedReceipt) => void
}

export function ReceiptEditor({ draft, posting, onChange, onPosted }: Props) {
  const suppliersId = useId()
  const suppliers = useSuppliers().data?.items ?? []
  const { lines } = draft
  // A quantity that can't be read yet counts as 0 here, so half-filled lines can be passed on too.
  const announced = useAnnounced(lines.map(({ sku, qty }) => ({ sku, qty: parseWhole(qty) ?? 0 })))
  // Key of the line added last. It is undefined at first, so the line the form opens with doesn't
  // take the cursor.
  const [added, setAdded] = useState<number>()
  // strayCodes is handed over as the initialiser: it runs once, and the listener it returns stays
  // the same over renders, so it can follow a code from key to key.
  const [hearCode] = useState(strayCodes)
  const change = (some: Partial<Draft>) => onChange((now) => ({ ...now, ...some }))

  // The line is made before both updates, so that the draft and the cursor mark get the same key.
  // Made inside the updater, its key would be unknown to setAdded.
  function handleAdd() {
    const line = blankLine()
    setAdded(line.key)
    onChange((now) => ({ ...now, lines: [...now.lines, line] }))
  }
  // A scan is moved to a new line only when the field has an inputMode. In other fields the code
  // stays where it was scanned, and the key goes through the Enter rules below.
  function handleKey(event: KeyboardEvent<HTMLElement>) {
    const { target: field, currentTarget: place } = event
    const scanned = field instanceof HTMLInputElement && hearCode(event.nativeEvent, field.value)
    if (!scanned || !field.inputMode) {
      // The next article would leave its digits in the delivery's cost.
      const endsLines = field === [...place.querySelectorAll('.book-line input')].at(-1) && !NO_AUTO_KEYBOARD
      // Enter opens a new line only from the last input of the last line, and only if that line
      // has an article. Otherwise a blank line would be followed by more blank ones, so Enter just
      // goes on.
      if (event.key !== 'Enter' || !endsLines || !lines.at(-1)?.sku) return enterGoesOn(event)
      event.preventDefault()
      return handleAdd()
    }
    // The next goods, scanned while the cursor waits for a quantity or a price, are no part of it.
    typeInto(field, scanned.before)
    handleAdd()
    // Once their line is there.
    setTimeout(() => {
      // The new line is appended, so its article input is the last one with a list. The supplier
      // field has a list too, but lies outside the lines.
      const article = [...place.querySelectorAll<HTMLInputElement>('.book-line [list]')].at(-1)
      if (article) scanInto(article, scanned.code)
    })
  }
  // readReceiptForm answers with a message when the form can't be posted and with the receipt when
  // it can. A message is shown at once, without any request.
  function handlePost() {
    const receipt = readReceiptForm(draft)
    if (typeof receipt === 'string') posting.setError(receipt)
    else
      void posting.write(async () => {
        // A refusal ends the write before anything is sent, and the draft stays as it was.
        if (!(await isReceiptMeant(receipt))) return
        const posted = await postReceipt(receipt)
        await announced.takeOff()
        onPosted(posted)
      })
  }

  // While posting runs, the section is inert, so the draft can't change under the request. Picking
  // today stores an empty date again, so a form left open past midnight moves on to the new day;
  // picking yesterday stores that day. A sole line gets no onRemove, so there is a line left to
  // fill in.
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its fields */}
      <section className="stk-stack" data-kept inert={posting.isBusy} onKeyDown={handleKey}>
        <div className="book-head">
          <TextField
            label="Постачальник"
            placeholder="Назва або ПІБ"
            list={suppliersId}
            value={draft.supplier}
            onChange={(supplier) => change({ supplier })}
          />
          <TextField
            label="№ накладної"
            placeholder="необовʼязково"
            value={draft.docNo}
            onChange={(docNo) => change({ docNo })}
          />
          <Field label="Дата">
            {({ id }) => (
              <DateField
                id={id}
                max={kyivToday()}
                value={draft.docDate || kyivToday()}
                onChange={(day) => change({ docDate: day === kyivToday() ? '' : day })}
              />
            )}
          </Field>
        </div>
        <datalist id={suppliersId}>
          {suppliers.map(({ id, name }) => (
            <option key={id} value={name} />
          ))}
        </datalist>
        <div className="book-line" data-titles aria-hidden="true">
          <span>Товар</span>
          <span>К-сть</span>
          <span>Ціна за шт</span>
          <span>Сума</span>
        </div>
        {lines.map((line) => (
          <ReceiptLine
            key={line.key}
            line={line}
            hasCursor={line.key === added && !NO_AUTO_KEYBOARD}
            onChange={(some) => onChange((now) => ({ ...now, lines: withChange(now.lines, line.key, some) }))}
            onRemove={lines.length > 1 ? () => change({ lines: without(lines, line.key) }) : undefined}
          />
        ))}
        {lines.length < MOST_RECEIPT_LINES && (
          <Button icon={Plus} onClick={handleAdd}>
            Додати товар
          </Button>
        )}
        <div className="book-total">
          <AmountField
            label="Доставка від постачальника, грн"
            placeholder="0"
            value={draft.delivery}
            onChange={(text) => change({ delivery: onlyAmount(text) })}
          />
          <span className="stk-figure">
            <small>Разом до сплати постачальнику</small>
            <b>{bookMoney(receiptTotal(draft))}</b>
          </span>
        </div>
      </section>
      <AnnouncedNote announced={announced} />
      <p className="kx-hint">
        Після «Провести»: кількість додасться на Склад і майданчики, ціна стане собівартістю (доставка розподілиться по
        товарах), сума запишеться в борг постачальнику.
      </p>
      <ErrorNote error={posting.error} />
      <Button size="lg" kind="primary" isBusy={posting.isBusy} busyLabel="Проводжу…" onClick={handlePost}>
        Провести накладну
      </Button>
    </>
  )
}

interface LineProps {
  line: ReceiptLineForm
  /** From the start. */
  hasCursor: boolean
  onChange: (some: Partial<ReceiptLineForm>) => void
  onRemove?: () => void
}
/**
 * Typing in the article field clears the name and asks pickedPrice for the price to go with an
 * empty one, because both belonged to the earlier article. Picking goods brings their name and
 * cost price, with a decimal comma. Typing a price by hand unsets filled, and with it the ref that
 * selects a price filled in under the cursor.
 */
function ReceiptLine({ line, hasCursor, onChange, onRemove }: LineProps) {
  const isMobile = useIsMobile()
  return (
    <div className="book-line">
      <div className="stk-text">
        <SellableSkuPicker
          placeholder="Артикул або назва"
          autoFocus={hasCursor}
          value={line.sku}
          onChange={(sku) => onChange({ sku, name: '', ...pickedPrice(line, '') })}
          onPick={({ name, cost_price }) =>
            onChange({ name: name ?? '', ...pickedPrice(line, decimalComma(cost_price ?? '')) })
          }
        />
        {line.name && <small>{line.name}</small>}
      </div>
      <FigureInput
        isWhole
        label="К-сть"
        placeholder={isMobile ? 'К-сть' : '0'}
        value={line.qty}
        onChange={(qty) => onChange({ qty })}
      />
      <FigureInput
        // Goods answer late: a price that is filled in under the cursor gives way to the one typed.
        ref={line.filled ? selectIfActive : undefined}
        label="Ціна за шт"
        placeholder={isMobile ? 'Ціна за шт' : '0'}
        value={line.price}
        onChange={(price) => onChange({ price, filled: undefined })}
      />
      <b>{bookMoney(lineSum(line))}</b>
      <IconButton icon={X} title="Прибрати рядок" disabled={!onRemove} onClick={onRemove} />
    </div>
  )
}
