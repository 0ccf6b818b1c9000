import { expect, test, vi } from 'vitest'
import { addManualProduct } from '@/catalogue/catalogueData'
import { apiFetcher } from '@/core/api/reads'
import { saveExpense } from '@/finance/financeData'
import { postProduct } from './sale/saleData'

const EXPENSES = '/api/expenses'
const PRODUCTS = '/api/manual/products'
const ANY = {} as never

test.each([
  ['an expense', EXPENSES, () => saveExpense(ANY)],
  ['a product', PRODUCTS, () => postProduct(ANY)],
  ['a product at the desk', PRODUCTS, () => addManualProduct(ANY)],
])('%s is in its list by the time its form closes', async (_, list, save) => {
  let answerList = (_answer: Response) => {}
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', (_address: string, { method }: RequestInit = {}) =>
    method === 'POST' ? Promise.resolve(Response.json({})) : new Promise<Response>((resolve) => (answerList = resolve)),
  )
  void apiFetcher(list)
  const isOver = vi.fn()
  const saving = save().then(isOver)
  await new Promise((resolve) => setTimeout(resolve))
  expect(isOver).not.toHaveBeenCalled()
  answerList(Response.json({ items: [] }))
  await saving
})
