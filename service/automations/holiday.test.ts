import { expect, test } from 'vitest'
import type { PresetKey } from '@/automations/records'
import { messagesOf, receiveChatMessage } from '../conversations/chatFacts'
import { clock } from '../core/clock'
import { addDays, HOUR, kyivClock, kyivDay, kyivHour } from '../core/days'
import { commonOf } from '../core/facts'
import { arriveOrder, markLabelsPrinted, type NewOrder } from '../orders/orderFacts'
import { PROM_ORDER, startTestService } from '../testService'

// The owner switches everything on in the morning and is away for a fortnight; the packer prints the labels.

const { records, askAs, inStore } = startTestService()
const ask = (address: string, body?: unknown) => askAs('owner')(address, body)

const PROM_PAID = { payment_option_name: 'Пром-оплата', payment_status: 'paid' as const }
let phones = 0
const arrive = (more: Partial<NewOrder> = {}) => {
  const order = { ...PROM_ORDER, phone: `+38067111${1000 + ++phones}`, ...more }
  return inStore((store, at) => arriveOrder(store, order, at).id)
}

const FIRST = addDays(kyivDay(clock.now()), 1)
/** Lives on until that hour, with a look at each: the day's alerts come at their own time. */
async function until(day: number, hour: number) {
  const end = Date.parse(kyivHour(addDays(FIRST, day), hour))
  while (clock.now().getTime() < end) {
    clock.setAhead(clock.ahead() + Math.min(6 * HOUR, end - clock.now().getTime()))
    await ask('GET /api/shops')
  }
}
const printLabels = () =>
  inStore((store, at) => {
    const made = store.order.all().filter(({ ttn, ttn_printed, id }) => ttn && !ttn_printed && id > lastBefore)
    markLabelsPrinted(
      store,
      made.map(({ ttn }) => ttn),
      at,
    )
  })
const orderOf = (id: number) => inStore((store) => store.order.get(id) ?? expect.fail(`No order ${id}`))
const toldOwner: string[] = []
let lastBefore = 0

test('a fortnight of every standard automation, with nobody there', async () => {
  lastBefore = Math.max(...inStore((store) => store.order.all().map(({ id }) => id)))
  await until(0, 8)
  const [waiting, sent] = [arrive(), arrive({ ...PROM_PAID, status: 'received' })]
  await ask(`POST /api/orders/${sent}/np-auto`)
  await until(0, 9)

  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  const presets: PresetKey[] = ['buyer_ttn', 'arrived_3d', 'thanks', 'refused_alert', 'returned_alert', 'auto_ttn']
  for (const key of presets) await ask(`PATCH /api/automations/standard/${key}`, { enabled: true })
  await ask('PATCH /api/shops/1/automation/auto-accept', { enabled: true, minutes: 30 })
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'paid_ttn' })
  await ask('PATCH /api/shops/1/automation/delivery', { enabled: true, marketplace: 'prom' })
  await ask('PATCH /api/shops/1/automation/delivery-receipt', { enabled: true })
  await ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: true })
  const reminder = { type: 'sms', text: '{імʼя}, ваша посилка {ТТН} чекає у відділенні' }
  const rules = [
    { name: 'Нагадати', event: 'arrived', delay: '24h', conditions: {}, actions: [reminder] },
    { name: 'Скасувати', event: 'reply', delay: 'now', conditions: { reply: 'cancel' }, actions: [{ type: 'cancel' }] },
  ]
  for (const rule of rules) expect((await ask('POST /api/automations', { enabled: true, ...rule })).status).toBe(200)

  await until(0, 23)
  const atNight = arrive()
  const byTransfer = arrive({ payment_option_name: 'Оплата на рахунок' })
  const impossible = arrive({ crm_note: 'refused' })
  const uncollected = arrive({ crm_note: 'uncollected' })
  await until(1, 12)
  const list = (await ask('GET /api/np/ttn-today')).body.items.map(({ ttn }: { ttn: string }) => ttn)
  expect(list).toEqual(expect.arrayContaining([waiting, atNight].map((id) => orderOf(id).ttn)))
  for (let day = 1; day <= 16; day++) {
    await until(day, 15)
    if (day === 2)
      inStore((store, at) => {
        const thread = store.chatThread.find('order', uncollected)
        if (thread) receiveChatMessage(store, thread.id, { text: 'Скасуйте, будь ласка' }, at)
      })
    printLabels()
    await until(day, 21)
    toldOwner.push(
      ...records.change((open) =>
        commonOf(open)
          .letter.where('to', '777')
          .map(({ text }) => text),
      ),
    )
  }

  // What was there in the morning is taken too.
  expect([waiting, sent, atNight].map((id) => [orderOf(id).status, Boolean(orderOf(id).fiscal?.fiscal_code)])).toEqual([
    ['delivered', true],
    ['delivered', true],
    ['delivered', true],
  ])
  // Nobody is written to at night.
  const written = inStore((store) => [
    ...store.sms.all().filter(({ order }) => (order ?? 0) > lastBefore),
    ...store.autoMessage.all(),
  ])
  expect(written.length).toBeGreaterThan(10)
  const hours = written.map(({ sent_at }) => Number(kyivClock(sent_at).split(':')[0]))
  expect(hours.filter((hour) => hour < 9 || hour >= 20)).toEqual([])
  const smsOf = (id: number) => inStore((store) => store.sms.where('order', id).map(({ text }) => text))
  // Whoever wants it no more is not reminded to collect it.
  expect(smsOf(uncollected)).toEqual([expect.stringContaining('Ваша ТТН')])
  // Who has to pay first is told how, and not that his order is on its way.
  const said = inStore((store) =>
    messagesOf(store, store.chatThread.find('order', byTransfer)?.id ?? 0).map(({ text }) => text),
  )
  expect(said).toEqual([expect.stringMatching(/щойно надійде оплата — 1\s000 грн.*\/pay\//s)])
  expect(toldOwner).toEqual(
    expect.arrayContaining([
      expect.stringContaining(`Створити ТТН вручну: замовлення #${orderOf(impossible).order_id}`),
      expect.stringContaining(`Покупець просить не відправляти замовлення #${orderOf(uncollected).order_id}`),
      expect.stringMatching(new RegExp(`#${orderOf(byTransfer).order_id}.*не дочекались за 14 днів`)),
    ]),
  )
  const { runs } = (await ask('GET /api/automations/runs?limit=1')).body
  const failed = runs.filter(({ status }: { status: string }) => status === 'failed')
  expect(failed.map(({ order_id }: { order_id: string }) => order_id)).toEqual(
    expect.arrayContaining([impossible, byTransfer].map((id) => orderOf(id).order_id)),
  )
}, 120_000)
