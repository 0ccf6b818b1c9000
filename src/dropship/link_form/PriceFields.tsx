/*
 * Lets a seller set, in the link form, the price that a dropper pays for each chosen SKU. The
 * typed texts live in the parent's map, keyed by `normKey` of the SKU; rows and the shared field
 * change it through `setPrices`. The shared field writes one price to the SKUs that have none, and
 * keeps its own text until that is applied.
 */
import { type Dispatch, memo, type SetStateAction, useState } from 'react'
import { normKey } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { figureMarks } from '@/ui_kit/NumberFields'
import { type TypedPrices, withoutPrice } from './linkDraft'

type SetPrices = Dispatch<SetStateAction<TypedPrices>>

export interface PriceFieldsProps {
  skus: readonly string[]
  names: ReadonlyMap<string, string>
  prices: TypedPrices
  setPrices: SetPrices
}

export function PriceFields({ skus, names, prices, setPrices }: PriceFieldsProps) {
  const [forAll, setForAll] = useState('')
  // With a single SKU the shared field would double its row, so the list stays empty and the field
  // and the count are not shown.
  const unpriced = skus.length > 1 ? withoutPrice(skus, prices) : []

  function fill() {
    const price = forAll.trim()
    if (!price) return
    // Typed prices stay as they are. With A-1 at "200", b-2 blank and " 150 " in the shared field,
    // the new map holds a-1 "200" and b-2 "150". No SKU is blank after that, so the shared field
    // goes away.
    setPrices(new Map([...prices, ...unpriced.map((sku) => [normKey(sku), price] as const)]))
    setForAll('')
  }

  return (
    <div className="kx-field drop-prices">
      <span className="lg-label lg-label--soft">Ціна для дропера, грн</span>
      <span className="kx-hint">
        Дропер бачить цю ціну на своїй сторінці.{unpriced.length > 0 && ` Без ціни: ${unpriced.length}`}
      </span>
      {unpriced.length > 0 && (
        <div className="drop-form-line">
          <input
            className="lg-input"
            inputMode="decimal"
            placeholder="Одна ціна для всіх без ціни"
            aria-label="Одна ціна для всіх без ціни"
            // Goods must not go out without the price that is meant for them.
            data-unreadable={Boolean(forAll.trim()) || undefined}
            value={forAll}
            onChange={({ target }) => setForAll(target.value)}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return
              // Without this, Enter would also submit a form around the field before the price is
              // applied.
              event.preventDefault()
              fill()
            }}
          />
          <Button size="lg" disabled={!forAll.trim()} onClick={fill}>
            Застосувати
          </Button>
        </div>
      )}
      {unpriced.length > 0 && forAll.trim() && (
        <span className="kx-hint">Ціну ще не поставлено: натисніть «Застосувати» або очистіть поле.</span>
      )}
      <ul className="kx-scroll-thin">
        {skus.map((sku) => (
          <PriceRow
            key={sku}
            sku={sku}
            name={names.get(sku) ?? names.get(normKey(sku))}
            price={prices.get(normKey(sku)) ?? ''}
            setPrices={setPrices}
          />
        ))}
      </ul>
    </div>
  )
}

interface RowProps {
  sku: string
  name: string | undefined
  price: string
  setPrices: SetPrices
}
/**
 * The price comes in as a plain string and the change is made by an updater on the latest map, so
 * `memo` can skip the other rows while one is typed in.
 */
const PriceRow = memo(({ sku, name, price, setPrices }: RowProps) => (
  <li>
    <span className="drop-goods">
      <span>{name ?? sku}</span>
      {name && <small className="kx-mono">{sku}</small>}
    </span>
    <input
      className="lg-input"
      inputMode="decimal"
      placeholder="грн"
      aria-label={`Ціна для дропера, грн: ${sku}`}
      {...figureMarks(price)}
      value={price}
      onChange={({ target: { value } }) => setPrices((typed) => new Map(typed).set(normKey(sku), value))}
    />
  </li>
))
