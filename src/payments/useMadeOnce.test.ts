import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { afterEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/failures'
import type { Unanswered } from '@/core/api/sendOnce'
import { useWrite } from '@/core/api/useWrite'
import { type Making, useMadeOnce } from './useMadeOnce'

interface Sale {
  sum: number
}
type Order = Sale & { id: number }
const LOST = new ApiError(504, '')

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

type MakeOnce = ReturnType<typeof useMadeOnce<Sale>>
function Till({ unanswered, drawn }: { unanswered: Unanswered<Sale>; drawn: MakeOnce[] }) {
  drawn.push(useMadeOnce(useWrite(), unanswered))
  return null
}

/** A till whose first sale of 50 the server made, but whose answer was lost while the orders could not be read. */
async function tillAfterLostAnswer() {
  vi.useFakeTimers()
  const orders: Order[] = [{ id: 1, sum: 50 }]
  /** `before`: the orders as the cart was begun. */
  const till = { orders, before: [...orders], isReadable: false, losesAnswer: true }
  const unanswered: Unanswered<Sale> = { current: null }
  const readNewest = async () => {
    if (!till.isReadable) throw LOST
    return [...orders]
  }

  async function sell(sum: number) {
    // Opened anew for each sale, as after a look at another page.
    const drawn: MakeOnce[] = []
    renderToString(createElement(Till, { unanswered, drawn }))
    const making: Making<Sale, Order, number> = {
      body: { sum },
      before: Promise.resolve(till.before),
      readNewest,
      isMade: async (order, sale) => order.sum === sale.sum,
      send: async () => {
        const id = orders.length + 1
        orders.unshift({ id, sum })
        if (till.losesAnswer) throw LOST
        return id
      },
      fromRecord: ({ id }) => id,
      nameOf: ({ id }) => `#${id}`,
      sumOf: ({ sum }) => sum,
    }
    const sold = drawn[0]?.(making)
    await vi.runAllTimersAsync()
    return sold
  }
  expect(await sell(50)).toBeUndefined()
  till.losesAnswer = false
  return { till, sell }
}

test.each([
  { next: 'the same sale', sum: 50, answers: 2, made: 1 },
  { next: 'the same goods, chosen anew', sum: 50, isNewCart: true, question: '#2', answers: 2, made: 1 },
  {
    next: 'the same goods for the next buyer',
    sum: 50,
    isNewCart: true,
    question: '#2',
    says: true,
    answers: 3,
    made: 2,
  },
  { next: 'a changed sale', sum: 60, question: '#2', made: 1 },
  { next: 'another buyer', sum: 60, question: '#2', says: true, answers: 3, made: 2 },
  { next: 'the same sale, the orders unread', sum: 50, isReadable: false, question: 'вдруге', made: 1 },
  { next: 'the same sale, and a colleague has made one like it', sum: 50, isAlike: true, question: 'вдруге', made: 2 },
  { next: 'a changed sale, the orders unread', sum: 60, isReadable: false, question: 'на 50', made: 1 },
])(
  'after a lost answer: $next',
  async ({ sum, isReadable = true, isNewCart, isAlike, question, says = false, answers, made }) => {
    const confirm = vi.fn((_text: string) => says)
    vi.stubGlobal('confirm', confirm)
    const { till, sell } = await tillAfterLostAnswer()
    till.isReadable = isReadable
    if (isNewCart) till.before = [...till.orders]
    if (isAlike) till.orders.unshift({ id: 9, sum })
    expect(await sell(sum)).toBe(answers)
    expect(till.orders).toHaveLength(1 + made)
    expect(confirm.mock.calls.flat()).toEqual(question ? [expect.stringContaining(question)] : [])
  },
)

test('once it is settled, the next sale is made without a question', async () => {
  const { till, sell } = await tillAfterLostAnswer()
  till.isReadable = true
  await sell(50)
  expect(await sell(50)).toBe(3)
})
