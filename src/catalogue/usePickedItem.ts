import { useState } from 'react'
import { decimalComma } from '@/core/format'
import { useSellerGoods } from '@/stock/soldGoods'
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
  function add() {
    if (chosen) onAdd(orderLine(chosen, price, qty))
    setChosen(null)
    onText('')
    setPrice('')
    setQty('1')
  }
  return { chosen, isAsking, choose, forget: () => setChosen(null), price, setPrice, qty, setQty, add }
}
