import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from './failures'
import { makeOnce } from './makeOnce'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  { name: 'shows at once', isLate: false },
  { name: 'shows only before the next attempt', isLate: true },
])('a sale whose answer was lost, and which $name, is made once', async ({ isLate }) => {
  const stored = [{ id: 1, sum: 100 }]
  let shown = [...stored]
  const send = vi.fn(async () => {
    stored.push({ id: stored.length + 1, sum: 100 })
    if (!isLate) shown = [...stored]
    throw new ApiError(0, 'No answer')
  })
  const make = () =>
    makeOnce(
      { key: `sales:${isLate}`, read: async () => [...shown] },
      { body: { sum: 100 }, send, isMade: (sale, { sum }) => sale.sum === sum },
    )
  const first = make().catch((problem) => problem.message)
  await vi.advanceTimersByTimeAsync(3_000)
  expect(await first).toEqual(isLate ? 'No answer' : { id: 2, sum: 100 })
  shown = [...stored]
  if (isLate) expect(await make()).toEqual({ id: 2, sum: 100 })
  expect(send).toHaveBeenCalledTimes(1)
})
