import { PackageSearch } from 'lucide-react'
import { useState } from 'react'
import { formatUah } from '@/core/format'
import { useSellable } from '@/stock/sellableData'
import type { SellableItem } from '@/stock/stock'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Thumb } from '@/ui_kit/Thumb'
import type { Cart } from './cart'

const MOST_TILES = 24

interface Props {
  query: string
  shopId: number | undefined
  cart: Cart
  onPick: (item: SellableItem) => void
}
export function GoodsGrid({ query, shopId, cart, onPick }: Props) {
  // A tile is sold at the price that it shows.
  const { data, error, isLoading, mutate } = useSellable(query, MOST_TILES, { shopId, revalidateOnFocus: true })
  const [answered, setAnswered] = useState(query)
  if (!isLoading && !error && answered !== query) setAnswered(query)
  return (
    <section className="pos-goods" aria-label="Товари">
      <Loaded
        // The goods of an earlier search must not pass for the answer to this one.
        read={{ data: error && answered !== query ? undefined : data, error, isLoading, mutate }}
        failedText="Не вдалося завантажити товари"
        isEmpty={({ items }) => items.length === 0}
        empty={
          <EmptyState
            icon={PackageSearch}
            title="Нічого не знайдено на Складі"
            text={query ? undefined : 'Каса продає те, що є на сторінці «Склад»: додайте товари там.'}
          />
        }
      >
        {({ items }) => (
          <div className="pos-grid" inert={isLoading}>
            {items.map((item) => (
              <GoodsTile
                key={item.sku}
                item={item}
                taken={cart.find(({ sku }) => sku === item.sku)?.qty}
                onClick={() => onPick(item)}
              />
            ))}
            {items.length === MOST_TILES && (
              <p className="kx-hint">Тут перші {MOST_TILES} товари — решту знайде пошук.</p>
            )}
          </div>
        )}
      </Loaded>
    </section>
  )
}

interface TileProps {
  item: SellableItem
  /** How many the receipt has: on a phone it stands out of sight. */
  taken?: number
  onClick: () => void
}
function GoodsTile({ item: { name, image, price, qty }, taken, onClick }: TileProps) {
  // Null: a marketplace has them, and doesn't tell how many.
  const isThere = qty === null || qty > 0
  return (
    <button
      type="button"
      className="kx-pos-tile pos-tile"
      title={name}
      // The focus stays in the search: a scanner's Enter would press this tile again.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClick}
    >
      <Thumb url={image} size="100%" />
      <span className="pos-tile-name">{name}</span>
      <span className="pos-tile-facts">
        <b>{price ? formatUah(price, { digits: 'rate' }) : '—'}</b>
        <small data-out={!isThere || undefined}>{qty === null ? 'є' : isThere ? `${qty} шт` : 'нема'}</small>
      </span>
      {Boolean(taken) && <b className="pos-tile-taken">×{taken}</b>}
    </button>
  )
}
