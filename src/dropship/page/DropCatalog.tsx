/*
 * Lists the goods a dropper can order, with a search over them and a shared cart below. The cart
 * lives here because the cards add to it and show their count, while `DropCart` edits and orders
 * it.
 */
import { useCallback, useState } from 'react'
import { matches } from '@/core/search'
import type { DropCatalogItem } from '../dropper'
import { DropCart } from './DropCart'
import { DropItemCard } from './DropItemCard'
import { type Cart, withQty } from './orderDraft'
import { DropInput, type OnPage } from './pieces'

export function DropCatalog({ token, page }: OnPage) {
  const [search, setSearch] = useState('')
  const [cart, setCart] = useState<Cart>(new Map())
  // Works through the updater and needs no outside value, so its identity never changes and the
  // memoised cards are not redrawn because of it. The item's stock is passed as the limit.
  const add = useCallback(
    ({ sku, qty }: DropCatalogItem) => setCart((known) => withQty(known, sku, (known.get(sku) ?? 0) + 1, qty)),
    [],
  )
  // Cards that do not match are hidden, not removed, so their order forms keep their state.
  const isFound = ({ name, sku }: DropCatalogItem) => matches(search, name, sku)
  return (
    <>
      {page.items.length > 1 && (
        <DropInput type="search" placeholder="Пошук за назвою або артикулом…" value={search} onChange={setSearch} />
      )}
      {page.items.map((item) => (
        <DropItemCard
          key={item.sku}
          isHidden={!isFound(item)}
          token={token}
          page={page}
          item={item}
          inCart={cart.get(item.sku) ?? 0}
          onAdd={add}
        />
      ))}
      {page.items.length === 0 && <p className="dp-muted dp-nothing">Постачальник поки не пропонує жодного товару</p>}
      {page.items.length > 0 && !page.items.some(isFound) && (
        <p className="dp-muted dp-nothing">Нічого не знайдено за «{search}»</p>
      )}
      <DropCart token={token} page={page} cart={cart} setCart={setCart} />
    </>
  )
}
