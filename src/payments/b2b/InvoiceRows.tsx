import { Plus, X } from 'lucide-react'
import { useState } from 'react'
import { formatUah } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { figureMarks } from '@/ui_kit/NumberFields'
import { Thumb } from '@/ui_kit/Thumb'
import { type B2bProduct, itemSum } from '../invoice'
import { useB2bProducts } from './b2bData'
import { b2bMoney, itemOf, newRow, type TypedRow, withProduct } from './b2bForm'
import { SuggestingInput } from './SuggestingInput'

interface Props {
  rows: TypedRow[]
  /** Whose prices are offered. */
  shopId: number | undefined
  onChange: (rows: TypedRow[]) => void
}
export function InvoiceRows({ rows, shopId, onChange }: Props) {
  const replace = (next: TypedRow) => onChange(rows.map((row) => (row.key === next.key ? next : row)))
  return (
    <div className="b2b-rows">
      <div className="b2b-row b2b-heads" aria-hidden="true">
        <span>Позиції</span>
        <span>К-сть</span>
        <span>Ціна</span>
        <span>Сума</span>
      </div>
      {rows.map((row) => (
        <div key={row.key} className="b2b-row">
          <B2bProductSearch
            shopId={shopId}
            value={row.name}
            onChange={(name) => replace({ ...row, name })}
            onPick={(product) => replace(withProduct(row, product))}
          />
          <input
            className="lg-input"
            aria-label="Кількість"
            inputMode="decimal"
            value={row.qty}
            {...figureMarks(row.qty)}
            onChange={({ target }) => replace({ ...row, qty: target.value })}
          />
          <input
            className="lg-input"
            aria-label="Ціна"
            placeholder="Ціна"
            inputMode="decimal"
            value={row.price}
            {...figureMarks(row.price)}
            onChange={({ target }) => replace({ ...row, price: target.value })}
          />
          <span className="b2b-row-sum">{b2bMoney(itemSum(itemOf(row)))}</span>
          <IconButton icon={X} title="Прибрати рядок" onClick={() => onChange(rows.filter((other) => other !== row))} />
        </div>
      ))}
      <p className="kx-hint b2b-phone-note">У кожному рядку: кількість і ціна за одиницю</p>
      <Button icon={Plus} onClick={() => onChange([...rows, newRow(rows)])}>
        Додати рядок
      </Button>
    </div>
  )
}

interface SearchProps extends Pick<Props, 'shopId'> {
  value: string
  onChange: (name: string) => void
  onPick: (product: B2bProduct) => void
}
function B2bProductSearch({ shopId, ...props }: SearchProps) {
  // An order's rows come with their names: nothing is looked up for those that nobody touches.
  const [wasEntered, setEntered] = useState(false)
  const query = useDebounced(props.value.trim())
  const products = useB2bProducts(wasEntered ? query : null, shopId)
  return (
    <SuggestingInput
      {...props}
      aria-label="Назва"
      placeholder="Назва або артикул"
      items={products}
      keyOf={({ sku, name }) => `${sku} ${name}`}
      onFocus={() => setEntered(true)}
    >
      {({ name, sku, price, image }) => (
        <>
          <Thumb url={image} size={28} />
          <span>
            {name}
            {sku && <small>арт. {sku}</small>}
          </span>
          {price ? <b>{formatUah(price, { unit: 'грн', digits: 'rate' })}</b> : null}
        </>
      )}
    </SuggestingInput>
  )
}
