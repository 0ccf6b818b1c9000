/*
 * Edits the sizes of a product as a table, one row per size, and decides which fields the user may
 * change. `fieldLock` and `mustKeepPieces` hold those rules and serve the product editor as well.
 * Rows are replaced, not changed in place: a typed value makes a new row, and the parent gets a
 * new list.
 */
import { X } from 'lucide-react'
import type { MemberAction } from '@/core/access'
import { normKey } from '@/core/format'
import { canDo, canSeeCosts, NO_RIGHT_TEXT } from '@/core/rights'
import { IconButton } from '@/ui_kit/IconButton'
import { figureMarks } from '@/ui_kit/NumberFields'
import { knownFigure, useKnownGoods } from '../knownGoods'
import { emptySizeRow, type SizeRow } from './productForm'

/**
 * The names are keys of `SizeRow`, used to read and write the value. The order is that of both the
 * headings and the inputs, which share the filtered list.
 */
const COLUMNS = [
  { name: 'size', title: 'Розмір', placeholder: 'M', inputMode: 'text' },
  { name: 'sku', title: 'SKU', placeholder: 'BAG-001-M', inputMode: 'text' },
  { name: 'price', title: 'Ціна', placeholder: '—', inputMode: 'decimal' },
  { name: 'cost_price', title: 'Собівар.', placeholder: '—', inputMode: 'decimal' },
  { name: 'qty', title: 'К-сть', placeholder: '0', inputMode: 'numeric' },
] as const

/**
 * A field that is not listed needs no right; the article has its own rule in `fieldLock`.
 */
const RIGHTS: Readonly<Record<string, MemberAction>> = { price: 'prices', cost_price: 'stock_edit', qty: 'stock_edit' }

/** They leave the stock with their product, their size or their article. */
export const mustKeepPieces = (held = 0) => held > 0 && !canDo('stock_edit')

/** A new product's figures are its author's; those of goods on sale need a right. `held`: see `SizeRow`. */
export function fieldLock(held: number | undefined, name: string) {
  // Undefined `held` means new goods, so no right is asked for. With `held` at 0 the price is
  // locked without the `prices` right, yet the article stays free, because there are no pieces to
  // lose.
  const right = held === undefined ? undefined : RIGHTS[name]
  const isLocked = name === 'sku' ? mustKeepPieces(held) : right && !canDo(right)
  return isLocked && { disabled: true, title: NO_RIGHT_TEXT }
}

interface SizeFieldsProps {
  row: SizeRow
  /** Their pieces go on to the sizes, as they are typed. */
  ownArticles: readonly string[]
  columns: readonly (typeof COLUMNS)[number][]
  onChange: (row: SizeRow) => void
}
function SizeFields({ row, ownArticles, columns, onChange }: SizeFieldsProps) {
  // Looks up a new row's article among known goods, unless it is one of the product's own, whose
  // pieces pass to the sizes. The typed article is normalised before the comparison, so
  // `ownArticles` must hold normalised keys.
  const isFurther = row.held === undefined && !ownArticles.includes(normKey(row.sku))
  const known = useKnownGoods(isFurther ? row.sku : null)
  // `knownFigure` is spread after the lock and the value, so it can override them. `onChange`
  // comes last and stays the row's own.
  return columns.map(({ name, title, ...input }) => (
    <input
      {...input}
      key={name}
      className="kx-input"
      aria-label={title}
      {...(input.inputMode !== 'text' && figureMarks(row[name]))}
      {...fieldLock(row.held, name)}
      autoComplete="off"
      value={row[name]}
      {...knownFigure(known, name)}
      onChange={({ target }) => onChange({ ...row, [name]: target.value })}
    />
  ))
}

interface Props extends Pick<SizeFieldsProps, 'ownArticles'> {
  rows: readonly SizeRow[]
  onChange: (rows: SizeRow[]) => void
}
export function SizeRows({ rows, ownArticles, onChange }: Props) {
  const seesCosts = canSeeCosts()
  // Without the right to see costs the column is gone, but a cost already in the row is kept,
  // since an edit spreads the whole row.
  const columns = COLUMNS.filter(({ name }) => name !== 'cost_price' || seesCosts)
  return (
    <div className="own-sizes" data-no-cost={!seesCosts || undefined}>
      <div aria-hidden="true">
        {columns.map(({ name, title }) => (
          <span key={name}>{title}</span>
        ))}
      </div>
      {rows.map((row) => (
        <div key={row.id}>
          <SizeFields
            row={row}
            ownArticles={ownArticles}
            columns={columns}
            onChange={(changed) => onChange(rows.map((one) => (one === row ? changed : one)))}
          />
          {!mustKeepPieces(row.held) && (
            <IconButton icon={X} title="Прибрати розмір" onClick={() => onChange(rows.filter((one) => one !== row))} />
          )}
        </div>
      ))}
      <button type="button" className="kx-op-link" onClick={() => onChange([...rows, emptySizeRow(rows)])}>
        + Додати розмір
      </button>
    </div>
  )
}
