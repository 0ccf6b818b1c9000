import { useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { offerBack } from '@/core/api/offerBack'
import { readKept } from '@/core/kept'
import { useShops } from '@/core/shop'
import { useKeptText } from '@/core/useKeptText'
import { useSellerGoods } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'
import { type Cart, totalsOf, withEmptied, withGoods, withItem, withoutLine, withoutSold } from './cart'
import { changeOf, fieldsAfter, fieldsBack, NO_FIELDS, type PosMethod, type SaleFields } from './sale'

interface SaleForm extends SaleFields {
  cart: Cart
  /** The ФОП that sells. It begins as the workspace's, and a choice holds for this screen alone. */
  shopId: number
  method: PosMethod
}
const KEY = 'pos-sale'
const blank = (): SaleForm => ({
  shopId: Number.parseInt(getActiveShopId(), 10) || 0,
  method: 'cash',
  // Whoever comes back to goods that wait goes on as was chosen for them, also with the next buyer.
  ...readKept<SaleForm>(KEY),
  ...NO_FIELDS,
  cart: [],
})

/**
 * The sale that is being put together: its goods, who sells them and how they are paid. It waits while somebody looks
 * something up on another page. Without goods it doesn't: the next buyer would get this one's discount and phone.
 */
export function useNextSale() {
  const [start] = useState(blank)
  const [form, setForm] = useKeptText(KEY, start, ({ cart }) => cart.length > 0)
  const [added, setAdded] = useState<Pick<SellableItem, 'sku'>>()
  const { cart, shopId, method, discount, phone, received } = form
  const shops = useShops().shops?.filter(({ is_active }) => is_active !== false) ?? []
  const totals = totalsOf(cart, discount)

  const setCart = (change: (cart: Cart) => Cart) => setForm((now) => ({ ...now, cart: change(now.cart) }))
  const showGoods = (items: readonly SellableItem[]) => setCart((lines) => withGoods(lines, items))
  /** Its buyer goes, and what was typed for him with the goods. */
  function empty() {
    setForm((now) => ({ ...now, ...NO_FIELDS, cart: [] }))
    const back = () => setForm((now) => ({ ...now, ...fieldsBack(now, form), cart: withEmptied(now.cart, cart) }))
    offerBack({ done: 'Чек очищено', back })
  }
  useSellerGoods(
    shopId,
    cart.map(({ sku }) => sku),
    showGoods,
  )
  return {
    cart,
    setCart,
    addToCart(item: SellableItem) {
      setCart((lines) => withItem(lines, item))
      setAdded({ sku: item.sku })
      navigator.vibrate?.(25)
    },
    removeLine: (sku: string) => (cart.length > 1 ? setCart((lines) => withoutLine(lines, sku)) : empty()),
    empty,
    /** The goods of the last scan or press. */
    added,
    /** Brings the names and prices of goods up to date. */
    showGoods,
    shops,
    shop: shops.find(({ id }) => id === shopId) ?? shops[0],
    method,
    fields: { discount, phone, received },
    /** Takes what is typed or chosen beside the goods. */
    fill: (part: Partial<Omit<SaleForm, 'cart'>>) => setForm((now) => ({ ...now, ...part })),
    totals,
    changeDue: changeOf(method, received, totals.total),
    /** What was scanned or typed meanwhile stays for the next buyer. */
    takeAway: (sold: Pick<SaleForm, 'cart' | keyof SaleFields>) =>
      setForm((now) => ({ ...now, ...fieldsAfter(sold, now), cart: withoutSold(now.cart, sold.cart) })),
  }
}
export type NextSale = ReturnType<typeof useNextSale>
