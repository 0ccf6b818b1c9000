/*
 * Shows and edits the parcel description, weight and sides that go on an article's waybills. The
 * panel reads the stored values and sums them up in its header, and mounts the form only when
 * opened. Both work on ParcelTexts made by parcelTexts, so figures are handled as text until
 * saveParcel gets them. The form keeps its own saved mark next to the state of useRecordForm, and
 * the two together make the status line.
 */
import { ChevronDown, Package } from 'lucide-react'
import { Fragment, useState } from 'react'
import { dotted } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import { type ParcelTexts, parcelOf, parcelTexts, saveParcel, useProductDims } from '../parcelData'
import { FigureInput, Toned } from '../pieces'

/**
 * The order counts: it sets both the order of the inputs and that of the sides in the summary. The
 * literal keys let each one index ParcelTexts.
 */
const SIDES = [
  { key: 'length_cm', short: 'Д', label: 'Довжина, см' },
  { key: 'width_cm', short: 'Ш', label: 'Ширина, см' },
  { key: 'height_cm', short: 'В', label: 'Висота, см' },
] as const

const NAMES = {
  ttn_name: 'Опис посилки',
  weight_kg: 'Вага, кг',
  length_cm: 'Довжина, см',
  width_cm: 'Ширина, см',
  height_cm: 'Висота, см',
}

function summaryOf(texts: ParcelTexts): string {
  const sides = SIDES.map(({ key }) => texts[key])
  const weight = texts.weight_kg && `${texts.weight_kg} кг`
  // Sides appear only when all three are filled. Weight 1.2 with sides 30, 20 and 12 gives "1.2
  // кг" and "30×20×12 см"; without the height the whole size part is left out rather than shown as
  // 30×20.
  const summary = dotted(texts.ttn_name, weight, sides.every(Boolean) && `${sides.join('×')} см`)
  return summary || 'опис, вага й габарити не вказані'
}

/** What waybills say of an article's parcel. */
export function ParcelDimsPanel({ sku }: { sku: string }) {
  // Read even while the panel is closed, because the header needs the values for its summary.
  const read = useProductDims(sku)
  const [isOpen, setOpen] = useState(false)
  return (
    <section className="stk-box stock-parcel">
      <button type="button" className="stk-row" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        <Package size={15} aria-hidden="true" />
        <b>Посилка для ТТН</b>
        <span className="stk-grow">{read.data && summaryOf(parcelTexts(read.data))}</span>
        <ChevronDown size={15} aria-hidden="true" />
      </button>
      {isOpen && <Loaded read={read}>{(dims) => <ParcelForm sku={sku} stored={parcelTexts(dims)} />}</Loaded>}
    </section>
  )
}

function ParcelForm({ sku, stored }: { sku: string; stored: ParcelTexts }) {
  const isMobile = useIsMobile()
  // Means that the text now in the fields has been saved, so it has to fall back to false on each
  // edit.
  const [isSaved, setSaved] = useState(false)
  // Tied to the record of this sku through parcelOf, with the stored texts as the starting point;
  // isTyped from here is what enables the save button.
  const form = useRecordForm(parcelOf(sku), stored, {
    names: NAMES,
    send: (texts) => saveParcel(sku, texts),
    otherwise: 'Не вдалося зберегти',
  })
  const { form: texts, error } = form

  // Takes a field's key and returns its change handler, so the description, weight and side inputs
  // share one path. Besides storing the text it drops both the saved mark and the last failure, as
  // neither describes the new text.
  const editing = (key: keyof ParcelTexts) => (text: string) => {
    form.change({ [key]: text })
    setSaved(false)
    form.forgetFailure()
  }
  // What save resolves to becomes the mark itself, so the confirmation shows only after a true
  // result. An error takes precedence over it in the status line.
  const handleSubmit = async () => setSaved(await form.save())

  return (
    <form
      className="stk-stack"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault()
        void handleSubmit()
      }}
    >
      <div className="stk-row" data-wraps>
        <input
          className="kx-input"
          aria-label="Опис посилки в ТТН"
          title="Опис посилки в ТТН — замість назви з майданчика"
          placeholder={isMobile ? 'Опис для ТТН, напр. Кросівки' : 'Опис посилки, напр. Кросівки чоловічі'}
          maxLength={90}
          value={texts.ttn_name}
          onChange={({ target }) => editing('ttn_name')(target.value)}
        />
        <span className="stk-row">
          <FigureInput
            className="kx-input"
            label="Вага, кг"
            title="Вага, кг"
            placeholder="кг"
            value={texts.weight_kg}
            onChange={editing('weight_kg')}
          />
          кг
        </span>
        <span className="stk-row" title="Габарити, см (Д×Ш×В)">
          {SIDES.map(({ key, short, label }, place) => (
            <Fragment key={key}>
              {place > 0 && '×'}
              <FigureInput
                className="kx-input"
                label={label}
                placeholder={short}
                value={texts[key]}
                onChange={editing(key)}
              />
            </Fragment>
          ))}
          см
        </span>
        <Button type="submit" kind="primary" isBusy={form.isBusy} busyLabel="Зберігаю…" disabled={!form.isTyped}>
          Зберегти
        </Button>
      </div>
      <p className="kx-hint">
        {!isMobile &&
          'Опис — у ТТН замість назви з майданчика (на Prom і Розетці не змінюється). Вага й габарити — якщо вказані в усіх товарів замовлення. '}
        <Toned role="status" tone={error ? 'negative' : 'positive'}>
          {error ?? (isSaved && 'Збережено')}
        </Toned>
      </p>
    </form>
  )
}
