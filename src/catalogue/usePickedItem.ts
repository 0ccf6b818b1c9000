import { useState } from 'react'
import { decimalComma, parseAmount } from '@/core/format'
import { parsePieces, WHOLE_PIECES_TEXT } from '@/core/wholePieces'
import { useSellerGoods } from '@/stock/soldGoods'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { type ManualOrderLine, type Offer, type OrderItemOption, orderLine, sameGoods } from './manualOrder'

interface Props {
  /** Who sells. */
  shopId: number | undefined
  offer: Offer
  /** Gets what the search field is to show. */
  onText: (text: string) => void
  onAdd: (line: ManualOrderLine) => void
}

/** The goods that are picked for the next line of an order, with their price and quantity. */
export function usePickedItem({ shopId, offer, onText, onAdd }: Props) {
  const [chosen, setChosen] = useState<OrderItemOption | null>(null)
  const [price, setPrice] = useState('')
  const [qty, setQty] = useState('1')
  const pieces = parsePieces(qty || '1')

  function choose(option: OrderItemOption) {
    // The same goods picked once more keep the price that was typed for them.
    if (option.key !== chosen?.key) setPrice(decimalComma(option.catalogPrice))
    setChosen(option)
    onText(option.label)
  }
  const isAsking = useSellerGoods(shopId, chosen?.sku ? [chosen.sku] : [], (items) => {
    const option = chosen && sameGoods(chosen, offer.ofStock(items))
    if (!option) return
    if (price === decimalComma(chosen.catalogPrice)) setPrice(decimalComma(option.catalogPrice))
    setChosen(option)
    onText(option.label)
  })
  const canAdd = chosen !== null && pieces !== null && !isAsking && !isUnreadable(price)
  function add() {
    if (!canAdd) return
    onAdd(orderLine(chosen, parseAmount(price) ?? 0, pieces))
    setChosen(null)
    onText('')
    setPrice('')
    setQty('1')
  }
  return {
    chosen,
    choose,
    forget: () => setChosen(null),
    price,
    setPrice,
    qty,
    setQty,
    qtyProblem: pieces === null ? WHOLE_PIECES_TEXT : null,
    canAdd,
    add,
  }
}
