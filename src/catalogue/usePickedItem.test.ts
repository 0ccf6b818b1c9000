/*
 * Checks that a seller's answer changes the picked goods only when it is about those same goods.
 * The hook runs under renderToString, without a DOM: each render of Picker takes one step off a
 * queue, and state that is set during a render makes React render again at once, so the final text
 * shows what both steps did.
 */
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import type { SellableItem } from '@/stock/stock'
import { offerOf, stockOptions } from './manualOrder'
import { usePickedItem } from './usePickedItem'

type OnGoods = (items: readonly SellableItem[]) => void
/**
 * Holds the callback of the latest render, so that a step can play the seller's answer.
 */
const answer = vi.hoisted(() => ({ hear: (() => {}) as OnGoods }))
vi.mock('@/stock/soldGoods', () => ({
  useSellerGoods(_shop: number, _articles: string[], onGoods: OnGoods) {
    answer.hear = onGoods
    return false
  },
}))

const goods = (sku: string, price: number) => ({ sku, name: sku, price, qty: 3 }) as SellableItem
const offer = offerOf(2, [], {})

type Step = (item: ReturnType<typeof usePickedItem>) => void
function Picker({ steps }: { steps: Step[] }) {
  const item = usePickedItem({ shopId: 2, offer, onText() {}, onAdd() {} })
  steps.shift()?.(item)
  return `${item.chosen?.sku} ${item.price}`
}

test.each([
  ['CUP', 'CUP 130'],
  ['PAN', 'PAN 100'],
])('what another ФОП asks for a CUP counts for a picked %s as %s', (picked, shown) => {
  // The goods are picked at 100, then a CUP is heard at 130. A picked CUP still has its catalogue
  // price and moves to 130; for a PAN sameGoods finds no match and 100 stays.
  const steps: Step[] = [
    ({ choose }) => stockOptions([goods(picked, 100)], {}).forEach(choose),
    () => answer.hear([goods('CUP', 130)]),
  ]
  expect(renderToString(createElement(Picker, { steps }))).toBe(shown)
})
