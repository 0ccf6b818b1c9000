import { expect, test } from 'vitest'
import type { CallRecord } from '@/conversations/call'
import type { ChatThreadRecord } from '@/conversations/chat'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { OrderRecord } from '@/orders/order'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'
import { clock } from '../core/clock'
import { storeOf } from '../core/facts'
import { attachWaybill } from '../orders/orderFacts'
import { ordersToSend, startTestService } from '../testService'
import { ringsAt, startCall } from './callFacts'
import { type ChatThreadFacts, openThread, receiveChatMessage } from './chatFacts'
import { knowsPassword, parseSip } from './sip'
import { pbxOf } from './telephonyFacts'

const { askAs, addMember, records } = startTestService()
const ask = askAs('owner')
const threads = async (): Promise<ChatThreadRecord[]> => (await ask('GET /api/chats')).body.items
const threadOf = async (name: string) => (await threads()).find(({ customer_name }) => customer_name === name)?.id

test('the badge counts threads, and follows the chosen shop', async () => {
  const unread = (await threads()).filter(({ is_unread }) => is_unread)
  expect((await ask('GET /api/chats/counts')).body.unread).toBe(unread.length)
  const { body } = await ask('GET /api/chats/counts', undefined, { 'x-active-shop-id': '2' })
  expect(body.unread).toBe(unread.filter(({ shop_id }) => shop_id === 2).length)
})

test('what came while a conversation was open is read with the answer to it', async () => {
  const unread = (await threads()).find(({ is_unread, marketplace }) => is_unread && marketplace === 'prom')
  await ask(`POST /api/chats/${unread?.id}/reply`, { text: 'Так, є в наявності' })
  const answered = (await threads()).find(({ id }) => id === unread?.id)
  expect(answered).toMatchObject({ last_message_preview: 'Так, є в наявності', is_unread: false })
})

test("a member without the sections gets empty answers on an order's card, and no other shop's thread", async () => {
  const { id, phone } = await ordersToSend(ask).findOrder()
  const packer = askAs('packer')
  expect((await packer(`GET /api/chats/find-by-order/${id}`)).body).toEqual({ thread_id: null })
  expect((await packer(`GET /api/binotel/calls?phone=${phone}`)).body.items).toEqual([])
  addMember('second', { sections: ['chats'], actions: ['chat_reply'], shops: [2] })
  const foreign = await threadOf('Ірина Мельник')
  expect((await askAs('second')(`POST /api/chats/${foreign}/reply`, { text: 'Так' })).status).toBe(404)
})

test.each([1, 2, 3])('buyers of ФОП %i review the goods on its own page', async (shop) => {
  const { body } = await ask(`GET /api/orders/list?marketplace=prom&period=all&page_size=200&shop_id=${shop}`)
  const { id } = body.items.find((one: OrderRecord) => one.shop_id === shop && one.items_count === 1)
  const { product_id } = (await ask(`GET /api/orders/${id}`)).body.items[0]
  const sellers = records.change((open) =>
    storeOf(open, 1)
      .listing.where('product_id', product_id)
      .map(({ shop_id, marketplace }) => `${marketplace} ${shop_id}`),
  )
  expect(sellers).toEqual([`prom ${shop}`])
  const asked = await ask('POST /api/chats/send-review-request', { order_pk: id })
  const thread = (await ask(`GET /api/chats/${asked.body.thread_id}`)).body
  expect(thread.context_item_id).toBe(product_id)
  expect(thread.messages.at(-1).text).toContain(`/p${product_id}.html`)
  const { items, others } = (await ask(`GET /api/orders/${id}/viber-text`)).body
  expect(JSON.stringify([items, others])).toContain(`/p${product_id}.html#opinion`)
})

test("the request for a review holds the order's own words", async () => {
  const { items } = (await ask('GET /api/chat-templates')).body
  const review = items.find(({ is_review_request }: ChatTemplateRecord) => is_review_request)
  await ask(`PATCH /api/chat-templates/${review.id}`, { ...review, text: 'Як вам {items_short}? {review_link}' })
  const { id } = (await ask('GET /api/orders/list?marketplace=prom&period=all')).body.items[0]
  const { thread_id } = (await ask('POST /api/chats/send-review-request', { order_pk: id })).body
  const { messages } = (await ask(`GET /api/chats/${thread_id}`)).body
  expect(messages.at(-1).text).toMatch(/^Як вам [^{}]+\? https:\S+#opinion$/)
})

test('a disconnected channel keeps its history and takes no reply; neither does a closed window', async () => {
  await ask('DELETE /api/whatsapp-number/shops/1')
  for (const name of ['Максим Коваль', 'olena.honchar']) {
    const id = await threadOf(name)
    const before = (await ask(`GET /api/chats/${id}`)).body.messages
    expect((await ask(`POST /api/chats/${id}/reply`, { text: 'Вітаю' })).status).toBe(409)
    expect((await ask(`GET /api/chats/${id}`)).body.messages).toEqual(before)
  }
})

test('triage marks a complaint as urgent, and looks at each thread once', async () => {
  expect((await ask('POST /api/chats/triage')).body.triaged).toBeGreaterThan(0)
  expect((await threads()).find(({ tags }) => tags.includes('Повернення / обмін'))?.ai_urgency).toBe('high')
  expect((await ask('POST /api/chats/triage')).body.triaged).toBe(0)
})

test('the AI names the price of the page that the buyer writes from, and offers no order that is over', async () => {
  const [price, canceled, collected, canceledTwice, packed, size, unknown, broken] = records.change((open) => {
    const store = storeOf(open, 1)
    const at = clock.now().toISOString()
    const card = store.listing.where('sku', 'TK-450').find(({ marketplace }) => marketplace === 'rozetka')
    const order = store.order.all().find(({ status }) => isCanceledStatus(status))
    const taken = store.order.all().find(({ parcel }) => parcel?.category === 'delivered')
    const waiting = store.order.all().find(({ parcel }) => parcel?.category === 'created')
    const row = store.stock.get('TK-450')
    if (!card || !order || !taken || !waiting || !row) return []
    for (const [of, qty] of [
      ['S', 2],
      ['L', 0],
    ] as const)
      store.stock.put({ ...row, id: `MAVKA-${of}`, name: `Сукня лляна «Мавка» · ${of}`, qty })
    store.order.put({ ...taken, status: 'pending', marketplace: 'prom' })
    store.listing.put({ ...card, price: 611 })
    const asked = (known: Partial<ChatThreadFacts>, text: string) => {
      const { shop_id, marketplace } = card
      const { id } = openThread(store, { shop_id, marketplace, customer_name: 'Вовк', ...known }, at)
      receiveChatMessage(store, id, { text }, at)
      return id
    }
    return [
      asked({ product_sku: 'TK-450' }, 'Яка ціна?'),
      asked({ order: order.id }, 'Як оплатити?'),
      asked({ order: taken.id }, 'Скасуйте'),
      asked({ order: order.id }, 'Скасуйте замовлення'),
      asked({ order: waiting.id }, 'Скасуйте, будь ласка'),
      asked({}, 'Лляну сукню «Мавка» S можна? Чи є в наявності?'),
      asked({}, 'Хочу скасувати'),
      asked({}, 'Прийшла розбита чашка, повертаю'),
    ]
  })
  const answerTo = async (id?: number) => (await ask(`POST /api/chats/${id}/ai-suggest`)).body.suggestion
  expect(await answerTo(price)).toMatch(/ціна — 611\sгрн/)
  expect(await answerTo(canceled)).toMatch(/скасовано(?!.*До сплати)/s)
  expect(await answerTo(collected)).toMatch(/вже отримали/)
  expect(await answerTo(canceledTwice)).toMatch(/скасовано(?!.*можна скасувати)/s)
  expect(await answerTo(packed), 'the box still stands here').toContain('його можна скасувати')
  expect(await answerTo(size)).toContain('«Сукня лляна «Мавка» · S» є в наявності')
  expect(await answerTo(unknown)).toContain('номер замовлення')
  expect(await answerTo(broken), 'nobody has promised anything').toMatch(/Уточнимо й відповімо/)
  const rule = 'Доставку в обидва боки оплачує покупець.'
  await ask('POST /api/knowledge-base', { title: 'Брак або не той товар', content: rule })
  expect(await answerTo(broken)).toBe(`Добрий день! ${rule}`)
})

test('a new waybill sends one SMS, but for those that are made while that is switched off', async () => {
  const order = await ordersToSend(ask).findOrder(({ shop_id, phone }) => shop_id === 1 && Boolean(phone))
  const smsAfter = async (ttn: string) => {
    records.change((open) => {
      const store = storeOf(open, 1)
      const known = store.order.get(order.id)
      if (known) attachWaybill(store, known, { ttn, delivery_type: 'nova_poshta' }, clock.now().toISOString())
    })
    await ask('GET /api/shops')
    return records.change((open) =>
      storeOf(open, 1)
        .sms.where('order', order.id)
        .map(({ text }) => text),
    )
  }
  const sent = [`Вітаємо, ${order.client_first_name}! Ваша ТТН: 20450000000001`]
  expect(await smsAfter('20450000000001')).toEqual(sent)
  expect(await smsAfter('20450000000001')).toEqual(sent)
  await ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: true, template: 'ТТН {ttn}, до сплати {сума}' })
  sent.push(sent[0]?.replace('0001', '0002') ?? '')
  expect(await smsAfter('20450000000002')).toEqual(sent)
  await ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: false })
  expect(await smsAfter('20450000000003')).toEqual(sent)
  expect((await ask('PATCH /api/shops/1/sms/auto-ttn', { enabled: true })).body.seeded).toBeGreaterThan(0)
  expect(await smsAfter('20450000000003')).toEqual(sent)
  sent.push(sent[0]?.replace('0001', '0004') ?? '')
  expect(await smsAfter('20450000000004')).toEqual(sent)
})

test('the analytics agree with the journal', async () => {
  const { body: figures } = await ask('GET /api/binotel/analytics?days=30')
  const totalOf = async (kind: string) => (await ask(`GET /api/binotel/history?days=30&kind=${kind}`)).body.total
  expect(figures).toMatchObject({
    total: await totalOf('all'),
    incoming: await totalOf('in'),
    missed: await totalOf('missed'),
    unreturned: await totalOf('unreturned'),
  })
  expect(figures.callbacks + figures.unreturned).toBe(figures.missed)
  expect(figures.conversion.converted).toBeGreaterThan(0)
})

test('a handset is known by the digest of its password', () => {
  // The example of RFC 2069.
  const digest = 'Digest uri="/dir/index.html", response="1949323746fe6a43ef61f9606e7febea"'
  const request = parseSip(`GET /dir/index.html SIP/2.0\r\nAuthorization: ${digest}\r\n\r\n`)
  const known = { user: 'Mufasa', realm: 'testrealm@host.com', nonce: 'dcd98b7102dd2f0e8b11d0f600bfb0c093' }
  expect(knowsPassword(request, { ...known, password: 'CircleOfLife' })).toBe(true)
  expect(knowsPassword(request, { ...known, password: 'another' })).toBe(false)
})

test("Binotel's setup brings the last month's calls, once", async () => {
  const setUp = () => ask('POST /api/binotel/shops/2/setup', { key: 'key-0123456789', secret: 'secret-0123456789' })
  const journal = async () =>
    (await ask('GET /api/binotel/history?days=30', undefined, { 'x-active-shop-id': '2' })).body
  await setUp()
  const { total, unreturned_7d } = await journal()
  expect(total).toBeGreaterThan(0)
  expect(unreturned_7d).toBe(0)
  await setUp()
  expect((await journal()).total).toBe(total)
})

test('whoever takes over the number of somebody who has left is named in their calls', async () => {
  const rights = { sections: ['calls' as const], actions: [] }
  const [gone, next] = ['left', 'next'].map((name) => addMember(name, rights))
  const user_ext = { [gone?.id ?? 0]: '905', [next?.id ?? 0]: '905' }
  await ask('PATCH /api/binotel/shops/1', { user_ext })
  await ask(`DELETE /api/team/${gone?.id}`)
  await askAs('next')('POST /api/binotel/click-to-call', { phone: '+380671112233' })
  expect((await askAs('next')('GET /api/binotel/live')).body.items).toMatchObject([{ manager: 'next@demo.test' }])
})

test('the call on the line is one’s own, then whoever rings, and never a colleague’s', async () => {
  const beside = addMember('beside', { sections: ['calls'], actions: [] })
  await ask('PATCH /api/binotel/shops/1', { user_ext: { 1: '901', [beside?.id ?? 0]: '906' } })
  records.change((open) => {
    const store = storeOf(open, 1)
    const call = { direction: 'in', phone: '+380501110003' } as const
    startCall(store, pbxOf(store, 1, 'binotel'), call, clock.now().toISOString())
  })
  await ask('POST /api/binotel/click-to-call', { phone: '+380501110001' })
  await askAs('beside')('POST /api/binotel/click-to-call', { phone: '+380501110002' })
  const { items } = (await askAs('beside')('GET /api/binotel/live')).body
  expect(items.map((one: CallRecord) => one.phone_normalized)).toEqual(['380501110002', '380501110003'])
  const again = await askAs('beside')('POST /api/binotel/click-to-call', { phone: '+380501110001' })
  expect(again.body.detail).toBe('Олена Ковальчук вже на лінії з цим номером')
})

test('who receives a present is known by its order when he calls', async () => {
  const phone = '+380501110044'
  const [order] = records.change((open) => {
    const store = storeOf(open, 1)
    const call = { direction: 'in', phone } as const
    startCall(store, pbxOf(store, 1, 'binotel'), call, clock.now().toISOString())
    return store.order
      .where('shop_id', 1)
      .slice(0, 1)
      .map((one) => store.order.put({ ...one, recipient_phone: phone }))
  })
  const { items } = (await ask('GET /api/binotel/live')).body
  const call = items.find(({ phone_normalized }: CallRecord) => `+${phone_normalized}` === phone)
  expect(call).toMatchObject({ customer: null, orders: [{ id: order?.order_id }] })
})

test('with Instagram its messages and comments go, and nothing else', async () => {
  const channels = async () => (await threads()).map(({ id, marketplace, shop_id }) => ({ id, marketplace, shop_id }))
  const before = await channels()
  const isGone = (one: { marketplace: string; shop_id: number }) => one.marketplace === 'instagram' && one.shop_id === 1
  expect(before.some(isGone)).toBe(true)
  await ask('DELETE /api/instagram?shop_id=1')
  expect(await channels()).toEqual(before.filter((one) => !isGone(one)))
  records.change((open) => {
    const { chatMessage, chatThread, igComment } = storeOf(open, 1)
    expect(chatMessage.all().filter(({ thread }) => !chatThread.get(thread))).toEqual([])
    expect(igComment.all().filter(({ shop_id }) => shop_id === 1)).toEqual([])
  })
})

test('an order that is agreed in a conversation and the conversation find each other', async () => {
  const thread = records.change((open) => {
    const at = clock.now().toISOString()
    return openThread(storeOf(open, 1), { shop_id: 1, marketplace: 'instagram', customer_name: 'Вовк' }, at)
  })
  const { sku } = (await ask('GET /api/master-stock?page_size=1')).body.items[0]
  const customer = { first_name: 'Ірина', last_name: 'Вовк', phone: '+380501230099' }
  const sale = { shop_id: 1, customer, items: [{ sku, qty: 1, price: 100 }], thread_id: thread.id }
  const { id } = (await ask('POST /api/manual/orders', sale)).body
  const orderOf = async () => (await ask(`GET /api/chats/${thread.id}`)).body.order_id
  const order = (await ask(`GET /api/orders/${id}`)).body
  expect(await orderOf()).toBe(order.order_id)
  expect((await ask(`GET /api/chats/find-by-order/${id}`)).body.thread_id).toBe(thread.id)
  // A second one goes to her mother, under whose phone nobody has written.
  const mother = { ...customer, first_name: 'Марія', phone: '+380501230098' }
  const next = (await ask('POST /api/manual/orders', { ...sale, customer: mother })).body.id
  for (const one of [id, next])
    expect((await ask(`GET /api/chats/find-by-order/${one}`)).body.thread_id).toBe(thread.id)
  // Over, they leave room for the next one.
  for (const one of [id, next])
    await ask(`PATCH /api/orders/${one}/status`, { status: 'canceled', reason: 'duplicate' })
  expect(await orderOf()).toBeNull()
})

test("a buyer's call rings in the browsers of those who may know of it, and of nobody who has left", async () => {
  await ask('POST /api/echat-voip/shops/1', { api_key: 'echat-key-0123456789', number: '380441112233' })
  const team = [
    ['answers', {}],
    ['narrowed', { shops: [2] }],
    ['moved', { sections: ['stock'] }],
    ['left', undefined],
  ] as const
  const extensions: string[] = []
  for (const [name, change] of team) {
    const rights = { sections: ['calls'], actions: [] }
    const { id } = addMember(name, rights)
    extensions.push((await askAs(name)('POST /api/echat-voip/softphone', { create: true })).body.extension)
    if (change) await ask(`PATCH /api/team/${id}`, { permissions: { ...rights, ...change } })
    else await ask(`DELETE /api/team/${id}`)
  }
  const rings = records.change((open) => {
    const store = storeOf(open, 1)
    const call = startCall(store, pbxOf(store, 1, 'echat'), { direction: 'in', phone: '0990001122' }, '2026-05-15')
    return extensions.map((extension) => ringsAt(store, call, extension))
  })
  expect(rings).toEqual([true, false, false, false])
})
