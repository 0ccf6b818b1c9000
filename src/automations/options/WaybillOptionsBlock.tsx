/*
 * Shows the waybill options as a one-line summary that unfolds into rows for editing. Only the
 * folding is kept here; the options belong to the parent, and every edit goes up through onChange
 * as a patch of the changed fields. A mode that needs a number brings a starting value with it,
 * and leaving that mode clears the number.
 */
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { optionsOf } from '@/core/collections'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { describeWaybillOptions } from '../describe'
import { NumberInput, OptionRow } from '../parts/pieces'
import { VariableChips } from '../parts/VariableTextArea'
import { WAYBILL_DECLARED_MODES, WAYBILL_PAYERS, WAYBILL_WEIGHT_MODES, type WaybillOptions } from '../rule'

interface Props {
  options: WaybillOptions
  /**
   * Gets only the changed fields, so the parent must merge them. A field that is present but
   * undefined is meant to be cleared.
   */
  onChange: (fields: WaybillOptions) => void
}
const LONGEST_DESCRIPTION = 100

/**
 * defaultOpen counts at the first render only; after that the button alone decides.
 */
export function WaybillOptionsBlock({ options, onChange, defaultOpen = false }: Props & { defaultOpen?: boolean }) {
  const [isOpen, setOpen] = useState(defaultOpen)
  const summary = describeWaybillOptions(options)
  return (
    <div className="auto-box">
      <div className="auto-head">
        <div>
          <b>Параметри накладної</b>
          {!isOpen && (
            <p className="kx-hint auto-cut" title={summary}>
              {summary}
            </p>
          )}
        </div>
        <Button className="auto-fold" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {isOpen ? 'Згорнути' : 'Змінити'}
          <ChevronDown size={14} />
        </Button>
      </div>
      {isOpen && <WaybillRows options={options} onChange={onChange} />}
    </div>
  )
}

/**
 * A number is filled in when its mode is chosen. Choosing 'sender_from' with no sum sends
 * payer_from 1000, and 'fixed' gives a weight of 1 or a declared value of 300. The || also
 * replaces an emptied field, as NumberInput reports '' for it. Any other mode sends undefined, so
 * a number typed earlier does not linger under a mode that has no input for it.
 */
function WaybillRows({ options, onChange }: Props) {
  // These defaults are for display alone: they are not sent up until the person chooses something,
  // so untouched options stay absent from the record. A default changed here would show a mode
  // that the record does not hold.
  const { payer = 'recipient', weight_mode = 'fop_default', declared = 'order_sum', description = '' } = options
  // No defaults for these: the inputs must be able to stand empty while a number is retyped. Only
  // places is shown as 1 when absent.
  const { payer_from, weight, places, declared_value } = options
  // Adds the token at the end, after a space if there is text already: "Скло" and {номер} give
  // "Скло {номер}", while an empty description gives just {номер}. The cut is needed because
  // maxLength on the input limits typing, not a value set by code.
  const append = (token: string) =>
    onChange({ description: `${description && `${description} `}${token}`.slice(0, LONGEST_DESCRIPTION) })
  return (
    <>
      <OptionRow caption="Хто платить за доставку">
        <GlassSeg
          size="sm"
          options={optionsOf(WAYBILL_PAYERS)}
          value={payer}
          onChange={(key) =>
            onChange({ payer: key, payer_from: key === 'sender_from' ? payer_from || 1000 : undefined })
          }
        />
        {payer === 'sender_from' && (
          <NumberInput
            label="Сума замовлення, від якої платите ви"
            before="від"
            unit="грн"
            value={payer_from}
            onChange={(sum) => onChange({ payer_from: sum })}
          />
        )}
      </OptionRow>
      <OptionRow caption="Вага">
        <GlassSeg
          size="sm"
          options={optionsOf(WAYBILL_WEIGHT_MODES)}
          value={weight_mode}
          onChange={(key) => onChange({ weight_mode: key, weight: key === 'fixed' ? weight || 1 : undefined })}
        />
        {weight_mode === 'fixed' && (
          <NumberInput
            label="Вага посилки, кг"
            unit="кг"
            hasDecimals
            value={weight}
            onChange={(kg) => onChange({ weight: kg })}
          />
        )}
        {weight_mode !== 'fixed' && <span className="kx-hint">ROZETKA Delivery: 1 кг</span>}
        <NumberInput
          label="Кількість місць"
          before="місць"
          value={places ?? 1}
          onChange={(count) => onChange({ places: count })}
        />
      </OptionRow>
      <OptionRow caption="Оголошена вартість">
        <GlassSeg
          size="sm"
          options={optionsOf(WAYBILL_DECLARED_MODES)}
          value={declared}
          onChange={(key) =>
            onChange({ declared: key, declared_value: key === 'fixed' ? declared_value || 300 : undefined })
          }
        />
        {declared === 'fixed' && (
          <NumberInput
            label="Оголошена вартість, грн"
            unit="грн"
            value={declared_value}
            onChange={(sum) => onChange({ declared_value: sum })}
          />
        )}
      </OptionRow>
      <OptionRow caption="Опис посилки">
        <input
          className="kx-input"
          aria-label="Опис посилки"
          maxLength={LONGEST_DESCRIPTION}
          placeholder="Як зараз: назва першого товару"
          value={description}
          onChange={({ target }) => onChange({ description: target.value })}
        />
        <VariableChips vars={[['товар'], ['номер']]} onInsert={append} />
      </OptionRow>
      <p className="kx-hint">
        Накладений платіж і габарити посилки — як і раніше. Нічого тут не змінили — накладна така сама, як від кнопки
        «Створити ТТН» у замовленні.
      </p>
    </>
  )
}
