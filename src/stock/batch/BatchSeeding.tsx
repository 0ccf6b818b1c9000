import { Plus, X } from 'lucide-react'
import { useRef } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import { useResting } from '@/ui_kit/useResting'
import { seedBatches } from '../batchData'
import { readSeedRows, type SeedRow, typedPieces } from '../batches'
import { type Keyed, keyed, withChange, without } from '../keyedRows'
import { CurrencyChoice, FigureInput, Toned } from '../pieces'
import type { StockWriteResult } from '../stock'
import { rereadStock, useDollarRate } from '../stockData'

interface Props {
  sku: string
  inStock: number
  inBatches: number
  /** `null` while it is closed. */
  rows: Keyed<SeedRow>[] | null
  onRows: (rows: Keyed<SeedRow>[] | null) => void
  onSaved?: (result: StockWriteResult) => void
}
const newRow = (qty = '') => keyed<SeedRow>({ qty, cost: '', currency: 'UAH' })

/** Pieces that are in stock without a batch get theirs. */
export function BatchSeeding({ sku, inStock, inBatches, rows, onRows, onSaved }: Props) {
  const rate = useDollarRate()
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'помилка', reread: rereadStock })
  const frame = useRef<HTMLElement>(null)
  useResting(frame, isBusy)

  if (!rows) {
    if (inStock <= 0 || inStock === inBatches) return null
    return (
      <Note tone="warning" className="stk-row">
        <span className="stk-grow">
          На складі {inStock} шт
          {inBatches > 0 ? `, а в партіях розписано лише ${inBatches}` : ', а партій FIFO ще немає'}. Без правильного
          розподілу прибуток рахується неточно.
        </span>
        <Button onClick={() => onRows([newRow(String(inStock))])}>Розподілити</Button>
      </Note>
    )
  }

  const pieces = typedPieces(rows)
  const close = () => {
    onRows(null)
    setError(null)
  }
  const handleSeed = async () => {
    const batches = readSeedRows(rows, inStock, rate)
    if (typeof batches === 'string') return setError(batches)
    await write(async () => {
      const result = await seedBatches(sku, batches)
      onSaved?.(result)
      close()
    })
  }
  return (
    <section ref={frame} className="stk-box stk-stack">
      <div className="stk-row">
        <h3 className="stk-heading stk-grow">Розподіл {inStock} шт по партіях</h3>
        <Toned tone={pieces === inStock ? 'positive' : 'neutral'}>
          сума: {pieces} / {inStock}
        </Toned>
      </div>
      {rows.map(({ key, qty, cost, currency }) => {
        const change = (some: Partial<SeedRow>) => onRows(withChange(rows, key, some))
        return (
          <div key={key} className="stk-row">
            <FigureInput
              isWhole
              label="Кількість у партії"
              placeholder="к-сть"
              value={qty}
              onChange={(text) => change({ qty: text })}
            />
            <FigureInput
              label="Ціна в партії"
              placeholder={currency === 'USD' ? 'ціна $/шт' : 'ціна ₴/шт'}
              value={cost}
              onChange={(text) => change({ cost: text })}
            />
            <CurrencyChoice value={currency} onChange={(chosen) => change({ currency: chosen })} />
            <IconButton
              icon={X}
              title="Прибрати рядок"
              disabled={rows.length < 2}
              onClick={() => onRows(without(rows, key))}
            />
          </div>
        )
      })}
      <ErrorNote error={error} />
      <div className="stk-row" data-wraps>
        <Button icon={Plus} kind="ghost" onClick={() => onRows([...rows, newRow()])}>
          Ще рядок
        </Button>
        <div className="stk-row stk-end">
          <Button disabled={isBusy} onClick={close}>
            Скасувати
          </Button>
          <Button kind="primary" isBusy={isBusy} busyLabel="Розподіляю…" onClick={handleSeed}>
            Створити партії
          </Button>
        </div>
      </div>
      <p className="kx-hint">
        FIFO активується одразу. Старі активні партії гасяться як superseded, історія продажів зберігається.
      </p>
    </section>
  )
}
