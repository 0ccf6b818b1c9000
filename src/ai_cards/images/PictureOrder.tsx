/*
 * Holds the two order forms under the task tiles, one for AI pictures and one for tables drawn
 * from typed text, and the small select they share with the style picker. Format, quality and
 * wishes are written straight to the builder's state, so they outlive the form. The picture form
 * only calls onMake, while the table form starts the work itself with the text it was given.
 */
import { Sparkles, Table } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { TextAreaField } from '@/ui_kit/Field'
import type { BuilderProps } from '../builder/Builder'
import { BusyIcon } from '../builder/BusyIcon'
import { CARD_ASPECTS, CARD_RESOLUTIONS, type CardTask } from '../cardTasks'
import { makeTableImage } from './imageActions'

interface SelectProps<Value> {
  label: string
  title?: string
  value: string
  options: readonly (readonly [Value, string])[]
  onChange: (value: Value) => void
}
/**
 * Generic over the option keys, so onChange receives the narrow type of the list and not just a
 * string.
 */
export const InlineSelect = <Value extends string>({ label, title, value, options, onChange }: SelectProps<Value>) => (
  <label className="ai-select" title={title}>
    {label}
    <select
      className="lg-input"
      value={value}
      onChange={({ target }) => {
        // The option is found by its index because target.value is a plain string and would lose
        // the type. With nothing selected the index is -1, the lookup gives undefined and onChange
        // is not called.
        const option = options[target.selectedIndex]
        if (option) onChange(option[0])
      }}
    >
      {options.map(([key, text]) => (
        <option key={key} value={key}>
          {text}
        </option>
      ))}
    </select>
  </label>
)

/**
 * Each value serves as its own label, so '1:1' becomes the pair '1:1', '1:1'. The const assertion
 * keeps it a pair instead of an array of any length.
 */
const asOptions = (values: readonly string[]) => values.map((value) => [value, value] as const)

interface OrderProps extends BuilderProps {
  label: string
  canMake: boolean
  hasFormat: boolean
  onMake: () => void
}

/** The button that orders AI pictures, with their format, quality and wishes. */
export function PictureOrder({ builder, state, label, canMake, hasFormat, onMake }: OrderProps) {
  // Only the visibility is local. Hiding the field keeps the wishes in cardExtra, and the button
  // stays selected and says they are added, so they are not forgotten in the next order.
  const [areWishesOpen, setWishesOpen] = useState(false)
  const { busy, cardExtra } = state
  return (
    <>
      <div className="ai-line">
        <Button size="lg" kind="primary" disabled={busy.card || !canMake} onClick={onMake}>
          <BusyIcon icon={Sparkles} isBusy={busy.card} /> {busy.card ? state.setProgress || 'Генерую…' : label}
        </Button>
        {hasFormat && (
          <InlineSelect
            label="Формат"
            value={state.cardAspect}
            options={asOptions(CARD_ASPECTS)}
            onChange={(cardAspect) => builder.set({ cardAspect })}
          />
        )}
        <InlineSelect
          label="Якість"
          value={state.cardRes}
          options={asOptions(CARD_RESOLUTIONS)}
          onChange={(cardRes) => builder.set({ cardRes })}
        />
        <Button
          size="lg"
          kind={areWishesOpen || cardExtra ? 'selected' : undefined}
          onClick={() => setWishesOpen(!areWishesOpen)}
        >
          {areWishesOpen ? 'Сховати побажання' : cardExtra ? 'Побажання додано' : '+ Побажання'}
        </Button>
      </div>
      {areWishesOpen && (
        <textarea
          className="lg-input"
          aria-label="Побажання"
          rows={2}
          placeholder="наприклад: фон як мармур · додай тінь · прибери лого…"
          value={cardExtra}
          onChange={({ target }) => builder.set({ cardExtra: target.value })}
        />
      )}
    </>
  )
}

const GRID_EXAMPLE =
  'Кожен рядок — рядок таблиці, клітинки через крапку з комою:\nРозмір; Груди, см; Талія, см; Стегна, см\nS; 84–88; 64–68; 90–94'

/**
 * The text belongs to the parent, and the button sends exactly what the field shows, including a
 * starting text nobody has edited. It waits on busy.table, not on busy.card, so a running AI
 * picture does not disable it.
 */
export const TableOrder = ({
  builder,
  state: { busy },
  row,
  text,
  onText,
}: BuilderProps & {
  row: CardTask
  text: string
  onText: (text: string) => void
}) => (
  <>
    <TextAreaField
      label={row.template === 'grid' ? 'Ваші розміри' : 'Характеристики'}
      rows={6}
      placeholder={row.template === 'grid' ? GRID_EXAMPLE : 'Назва; значення\nМатеріал; нержавіюча сталь'}
      hint="Картинка складається лише з цього тексту, ШІ нічого не додає."
      value={text}
      onChange={onText}
    />
    <div>
      <Button size="lg" kind="primary" disabled={busy.table} onClick={() => makeTableImage(builder, row, text)}>
        <BusyIcon icon={Table} isBusy={busy.table} /> Зробити таблицю
      </Button>
    </div>
  </>
)
