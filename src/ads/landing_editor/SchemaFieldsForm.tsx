/*
 * Builds the form for a block's content from field specs instead of fixed markup.
 * `SchemaFieldsForm` makes a field for each spec, and `SchemaField` picks the control by type;
 * objects and lists of objects lead back to `SchemaFieldsForm`, so nesting follows the schema. No
 * level keeps state: each edit copies its own level and passes it up through `onChange` until the
 * whole content reaches the caller.
 */
import { ArrowDown, ArrowUp, Plus, Trash2 } from 'lucide-react'
import type { ChangeEvent } from 'react'
import { Button } from '@/ui_kit/Button'
import { asContent, asList, type FieldSpec, type SectionContent } from '../landingConfig'
import { Counter, EditorField, EditorIconButton } from './EditorControls'
import { moveItem } from './landingBlocks'
import { LANDING_FIELD_LABELS, LANDING_ICON_LABELS, labelOf } from './landingLabels'
import { PhotoIndexPicker } from './PhotoIndexPicker'

/**
 * Handed down unchanged through every level, so that a photo or icon field deep in a list has what
 * it needs.
 */
export interface FormContext {
  photos: readonly string[]
  icons: readonly string[]
  addPhoto: (file: File) => Promise<number>
}

interface FormProps {
  fields: Record<string, FieldSpec> | undefined
  value: unknown
  onChange: (value: SectionContent) => void
  ctx: FormContext
  /** The key of the list whose item this is. */
  path?: string
}

/** A block's content, edited by what the server says of its fields. */
export function SchemaFieldsForm({ fields = {}, value, onChange, ctx, path = '' }: FormProps) {
  const content = asContent(value)
  // A label is looked up with the list's or object's key first and by the bare key after that:
  // "title" inside "items" tries "items.title", then "title". This lets the same key read
  // differently in different places.
  return Object.entries(fields).map(([key, spec]) => (
    <SchemaField
      key={key}
      fieldKey={key}
      label={LANDING_FIELD_LABELS[`${path}.${key}`] ?? labelOf(LANDING_FIELD_LABELS, key)}
      spec={spec}
      value={content[key]}
      onChange={(part) => onChange({ ...content, [key]: part })}
      ctx={ctx}
    />
  ))
}

interface ValueProps {
  label: string
  spec: FieldSpec
  value: unknown
  onChange: (value: unknown) => void
}
type FieldProps = ValueProps & { fieldKey: string; ctx: FormContext }

function SchemaField(props: FieldProps) {
  const { fieldKey, label, spec, value, onChange, ctx } = props
  // A list of photos is one picker with an order, not rows of inputs, so it has to be caught
  // before the general list case below. A missing `max` leaves the picker without a limit.
  const multi = spec.type === 'list' && spec.item?.type === 'photo_index'
  if (multi || spec.type === 'photo_index')
    return (
      <EditorField
        label={label}
        hint={multi ? 'Натисніть на фото, щоб додати або прибрати. Цифра — порядок показу.' : undefined}
      >
        <PhotoIndexPicker {...ctx} multi={multi} max={spec.max} value={value} onChange={onChange} />
      </EditorField>
    )
  if (spec.type === 'list')
    return (
      <EditorField label={label} right={<Counter count={asList(value).length} max={spec.max} />}>
        <SchemaListField {...props} />
      </EditorField>
    )
  if (spec.type === 'object')
    return (
      <EditorField label={label}>
        <div className="le-card">
          <SchemaFieldsForm fields={spec.fields} value={value} onChange={onChange} ctx={ctx} path={fieldKey} />
        </div>
      </EditorField>
    )
  // Icons are recognised by the key "icon", not by a type; whatever type is left over is edited as
  // text.
  return (
    <EditorField label={label}>
      {(id) => (fieldKey === 'icon' ? <IconChoice {...props} id={id} /> : <SchemaTextField {...props} id={id} />)}
    </EditorField>
  )
}

/**
 * A missing or null value becomes an empty string, which keeps the inputs controlled from the
 * first render.
 */
const textOf = (value: unknown) => String(value ?? '')

const IconChoice = ({ id, value, onChange, ctx }: FieldProps & { id: string }) => (
  <select id={id} className="ah-input" value={textOf(value)} onChange={({ target }) => onChange(target.value)}>
    <option value="">Без іконки</option>
    {ctx.icons.map((key) => (
      <option key={key} value={key}>
        {labelOf(LANDING_ICON_LABELS, key)}
      </option>
    ))}
  </select>
)

const LONGEST_LINE = 120

/**
 * A field inside `EditorField` gets an `id` for its label; a list row has none and is named by
 * `aria-label` instead.
 */
function SchemaTextField({ id, label, spec: { max }, value, onChange }: ValueProps & { id?: string }) {
  const control = {
    id,
    className: 'ah-input',
    'aria-label': id ? undefined : label,
    maxLength: max,
    value: textOf(value),
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => onChange(target.value),
  }
  // A limit of 120 or less, or none, gives a single line. Above that the height follows the limit
  // between 3 and 8 rows: 300 gives 3, 1000 gives 5, 2000 stops at 8.
  return (
    <div className="le-text">
      {max && max > LONGEST_LINE ? (
        <textarea {...control} rows={Math.min(8, Math.max(3, Math.ceil(max / 200)))} />
      ) : (
        <input {...control} />
      )}
      <Counter count={control.value.length} max={max} />
    </div>
  )
}

function SchemaListField({
  fieldKey,
  label,
  spec: { item = { type: 'text' }, max },
  value,
  onChange,
  ctx,
}: FieldProps) {
  const items = asList(value)
  // Without a limit the list is never full.
  const isFull = items.length >= (max ?? Infinity)
  const hasCards = item.type === 'object'

  function row(one: unknown, place: number) {
    // `with` and `toSpliced` give new arrays, so the value held by the parent is not changed in
    // place.
    const edited = { value: one, onChange: (changed: unknown) => onChange(items.with(place, changed)) }
    const move = (step: number) => () => onChange(moveItem(items, place, place + step))
    // The first row cannot go up, nor the last card down. Plain text rows have only the upward
    // button; a row is lowered by raising the one after it.
    const buttons = (
      <>
        <EditorIconButton icon={ArrowUp} title="Вище" disabled={place === 0} onClick={move(-1)} />
        {hasCards && (
          <EditorIconButton icon={ArrowDown} title="Нижче" disabled={place === items.length - 1} onClick={move(1)} />
        )}
        <EditorIconButton icon={Trash2} title="Видалити" danger onClick={() => onChange(items.toSpliced(place, 1))} />
      </>
    )
    // Items carry no id, so the key is their place. A key made from the text would change with
    // each letter, and the input would be built anew and lose focus.
    return hasCards ? (
      <div key={place} className="le-card">
        <div className="le-line">
          <span className="ah-label">[ №{place + 1} ]</span>
          {buttons}
        </div>
        <SchemaFieldsForm {...edited} fields={item.fields} ctx={ctx} path={fieldKey} />
      </div>
    ) : (
      <div key={place} className="le-line">
        <SchemaTextField {...edited} label={`${label} ${place + 1}`} spec={item} />
        {buttons}
      </div>
    )
  }

  // A new item starts empty in the shape its row expects: an object for a card, a string for a
  // line of text.
  return (
    <>
      {items.map(row)}
      <Button icon={Plus} disabled={isFull} onClick={() => onChange([...items, hasCards ? {} : ''])}>
        Додати {isFull && `(максимум ${max})`}
      </Button>
    </>
  )
}
