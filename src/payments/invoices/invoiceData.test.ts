import { afterEach, expect, test, vi } from 'vitest'
import { newB2bInvoice } from '../b2b/b2bData'
import { newCardInvoice } from './invoiceData'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const BY_CARD = {
  amount: 250,
  description: null,
  customer_name: null,
  customer_phone: null,
  validity_hours: 24,
}
const TO_FIRM = {
  payer: { name: 'ТОВ «Тест»', edrpou: '', address: '', iban: '' },
  due_date: null,
  discount: 0,
  items: [],
}

test.each([
  ['by card', () => newCardInvoice({ shop_id: 1, ...BY_CARD })],
  ['to a firm', () => newB2bInvoice({ shop_id: 1, ...TO_FIRM })],
])('an invoice %s waits five seconds at most for a list that hangs', async (_kind, make) => {
  vi.useFakeTimers()
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
    const limit = new AbortController()
    setTimeout(() => limit.abort(), ms)
    return limit.signal
  })
  const hang = (signal?: AbortSignal | null) =>
    new Promise((_answer, fail) => signal?.addEventListener('abort', () => fail(signal.reason)))
  vi.stubGlobal('fetch', (_address: string, { signal }: RequestInit) => hang(signal))
  const { before } = make()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(await Promise.race([before, 'still waiting'])).toBeNull()
})
