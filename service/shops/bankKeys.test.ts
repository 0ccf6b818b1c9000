import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { DAY } from '../core/days'
import { commonOf, storeOf } from '../core/facts'
import { startTestService } from '../testService'

const { records, askAs } = startTestService()

test('a key of NovaPay that ends is told of before, and every day once it has ended', async () => {
  await askAs('owner')('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const shop = store.shop.get(2) ?? expect.fail()
    const novapay = { login: 'andrii', saved_at: clock.now().toISOString() }
    store.shop.put({ ...shop, details: { ...shop.details, novapay } })
  })
  for (let day = 0; day < 33; day++) {
    await askAs('owner')('GET /api/shops')
    clock.setAhead(clock.ahead() + DAY)
  }
  const letters = records.change((open) =>
    commonOf(open)
      .letter.where('to', '777')
      .map(({ text }) => text),
  )
  const told = letters.filter((text) => text.includes('Ключ NovaPay') && text.includes('Гнатюк'))
  expect(told).toEqual([
    expect.stringContaining('діє ще 3 дні'),
    ...Array(3).fill(expect.stringContaining('більше не діє')),
  ])
  const { body } = await askAs('owner')('GET /api/cashflow/cumulative?period=30d')
  expect(body.unread).toContainEqual({ shop_name: expect.stringContaining('Гнатюк'), provider: 'novapay' })
})
