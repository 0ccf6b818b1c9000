import { X } from 'lucide-react'
import type { MemberAction } from '@/core/access'
import { canDo, canSeeCosts, NO_RIGHT_TEXT } from '@/core/rights'
import { IconButton } from '@/ui_kit/IconButton'
import { figureMarks } from '@/ui_kit/NumberFields'
import { emptySizeRow, type SizeRow } from './productForm'

const COLUMNS = [
  { name: 'size', title: 'Розмір', placeholder: 'M', inputMode: 'text' },
  { name: 'sku', title: 'SKU', placeholder: 'BAG-001-M', inputMode: 'text' },
  { name: 'price', title: 'Ціна', placeholder: '—', inputMode: 'decimal' },
  { name: 'cost_price', title: 'Собівар.', placeholder: '—', inputMode: 'decimal' },
  { name: 'qty', title: 'К-сть', placeholder: '0', inputMode: 'numeric' },
] as const

const RIGHTS: Readonly<Record<string, MemberAction>> = { price: 'prices', cost_price: 'stock_edit', qty: 'stock_edit' }

/** They leave the stock with their product, their size or their article. */
export const mustKeepPieces = (held = 0) => held > 0 && !canDo('stock_edit')

/** A new product's figures are its author's; those of goods on sale need a right. `held`: see `SizeRow`. */
export function fieldLock(held: number | undefined, name: string) {
  const right = held === undefined ? undefined : RIGHTS[name]
  const isLocked = name === 'sku' ? mustKeepPieces(held) : right && !canDo(right)
  return isLocked && { disabled: true, title: NO_RIGHT_TEXT }
}

export function SizeRows({ rows, onChange }: { rows: readonly SizeRow[]; onChange: (rows: SizeRow[]) => void }) {
  const seesCosts = canSeeCosts()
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
          {columns.map(({ name, title, ...input }) => (
            <input
              {...input}
              key={name}
              className="kx-input"
              aria-label={title}
              {...(input.inputMode !== 'text' && figureMarks(row[name]))}
              {...fieldLock(row.held, name)}
              autoComplete="off"
              value={row[name]}
              onChange={({ target }) =>
                onChange(rows.map((one) => (one === row ? { ...row, [name]: target.value } : one)))
              }
            />
          ))}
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
