import type { ChatAttachmentRecord } from '@/conversations/attachments'
import { REVIEW_REQUEST_TEXT } from '@/conversations/templates'
import { orderStage } from '@/core/vocab/orderPhases'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { goodPicture } from '../demo/goods'
import type { OrderFacts } from '../orders/orderFacts'
import { orderIndex } from '../orders/orderIndex'
import {
  aboutOrder,
  addMessage,
  type ChatMessageFacts,
  type ChatThreadFacts,
  changeThread,
  openThread,
  receiveChatMessage,
} from './chatFacts'
import { receiveComment } from './commentFacts'

/** Who says what: "<" begins the buyer's words, ">" the seller's. "{ttn}" is the order's waybill. */
type Line = string | ({ says: string; picture?: Partial<ChatAttachmentRecord> } & Partial<ChatMessageFacts>)

interface Story extends Partial<ChatThreadFacts> {
  marketplace: string
  /** How many hours ago its last line was said. */
  hours: number
  lines: Line[]
  about?: (order: OrderFacts) => boolean
  idPrefix?: string
  isUnread?: boolean
}

const isNew = (order: OrderFacts) => orderStage(order) === 'new'
const isUnpaid = (order: OrderFacts) => isNew(order) && order.payment_status !== 'paid'
const parcelIs = (category: string) => (order: OrderFacts) => order.parcel?.category === category

const MARKETPLACE_STORIES: Story[] = [
  {
    marketplace: 'prom',
    about: parcelIs('in_transit'),
    hours: 0.2,
    isUnread: true,
    lines: [
      '< Добрий день! Коли відправите замовлення?',
      '> Вітаємо! Уже передали перевізнику, ТТН {ttn}.',
      '< Дякую. Але в застосунку досі без руху.<br>Де моя посилка? Потрібна терміново, це подарунок.',
    ],
  },
  {
    marketplace: 'rozetka',
    about: parcelIs('delivered'),
    hours: 1.1,
    isUnread: true,
    tags: ['Повернення / обмін'],
    lines: [
      '< Добрий день. Посилка прийшла, але товар пошкоджений.',
      { says: '< Ось фото. Можна обміняти?', picture: { url: undefined, name: 'IMG_2041.jpg', size: 1_840_000 } },
    ],
  },
  {
    marketplace: 'prom',
    about: isUnpaid,
    hours: 0.6,
    tags: ['Чекаю оплату'],
    lines: ['< Вітаю! Можна оплатити наперед, щоб без комісії на пошті?', '> Так, звісно. Зараз надішлемо посилання.'],
  },
  {
    marketplace: 'prom',
    about: parcelIs('delivered'),
    hours: 21,
    tags: ['Готово'],
    lines: ['> Добрий день! Ваша посилка вже у відділенні, ТТН {ttn}.', '< Уже в мене, все чудово. Дякую!'],
  },
  {
    marketplace: 'rozetka',
    about: parcelIs('arrived'),
    hours: 23,
    lines: ['< Скільки днів посилка може чекати у відділенні?', '> Сім днів безкоштовно. Встигаєте?', '< Так, дякую'],
  },
  {
    marketplace: 'rozetka',
    customer_name: 'Богдан Яремчук',
    subject: 'Питання про товар: чи підходить сковорода для індукції?',
    hours: 46,
    lines: [],
  },
]

const MESSENGER_STORIES: Story[] = [
  {
    marketplace: 'telegram',
    customer_name: 'Ірина Мельник',
    customer_phone: '+380972045518',
    product_sku: 'TK-450',
    hours: 0.4,
    isUnread: true,
    lines: [
      '< Добрий день! Шукаю подарунок колезі.',
      { says: '> Вітаємо! Найчастіше беруть термокухоль «Карпати» — тримає тепло 6 годин.', edited: true },
      { says: '< Ось такий? Він є в наявності?', picture: {} },
    ],
  },
  {
    marketplace: 'instagram',
    customer_name: 'sofia.moroz',
    product_sku: 'PLD-150',
    hours: 0.9,
    isUnread: true,
    lines: [
      { says: '< Яка краса! Яка ціна?', picture: { kind: 'story', type: 'story_reply', label: 'Відповідь на сторіс' } },
      { says: '> Дякуємо! 599 грн, розмір 150×200 см.', reaction: { emoji: '❤️', by: 'in' } },
      '< Хочу замовити два. Доставка у Львів скільки йде?',
    ],
  },
  {
    marketplace: 'olx',
    customer_name: 'Тарас',
    product_sku: 'GRL-28',
    hours: 1.8,
    isUnread: true,
    lines: ['< Добрий день, оголошення актуальне? OLX Доставкою надішлете?'],
  },
  {
    marketplace: 'viber',
    idPrefix: 'vn:',
    customer_name: 'Людмила Остапчук',
    customer_phone: '+380503317742',
    hours: 2.3,
    tags: ['Передзвонити', 'Опт'],
    lines: [
      '< Доброго ранку! Потрібно 20 рушників для кафе. Виставите рахунок на ТОВ?',
      '> Доброго ранку! Так, від 20 штук — знижка 10 %. Коли вам зручно поговорити?',
      '< Після 15:00',
    ],
  },
  {
    marketplace: 'whatsapp',
    customer_name: 'Максим Коваль',
    customer_phone: '+380634480917',
    product_sku: 'NZH-6',
    hours: 19,
    tags: ['Відправити товар'],
    lines: [
      { says: '< Відділення 12', is_deleted: true },
      '< Перепрошую, Полтава, відділення 21',
      '> Записали, відправимо завтра зранку.',
    ],
  },
  {
    marketplace: 'tiktok',
    idPrefix: 'ttc:',
    customer_name: 'yulia_shvets',
    subject: 'Коментар під відео «Затишок за 5 хвилин»',
    hours: 20,
    lines: ['< А свічка довго горить?', '> Близько 40 годин'],
  },
  {
    marketplace: 'viber',
    customer_name: 'Роман Лисенко',
    hours: 25,
    lines: ['< Самовивіз у Києві є?', '> Так, вул. Антоновича, 47, у будні з 10:00 до 18:00.'],
  },
  {
    marketplace: 'instagram',
    customer_name: 'olena.honchar',
    hours: 49,
    lines: [
      { says: '<', picture: { kind: 'story', type: 'story_mention', label: 'Згадка у сторіс', url: undefined } },
      '> Дякуємо за згадку! Нам дуже приємно.',
    ],
  },
]

const MINUTES_APART = 4

function tell(store: Store, story: Story, ago: (days: number) => string) {
  const { hours, lines, about, idPrefix, isUnread, ...known } = story
  const timeOf = (line: number) => ago((hours + ((lines.length - 1 - line) * MINUTES_APART) / 60) / 24)
  const isFree = (order: OrderFacts) => order.date_created < timeOf(0) && !store.chatThread.find('order', order.id)
  const order =
    about &&
    orderIndex(store).newestFirst.find((one) => one.marketplace === known.marketplace && about(one) && isFree(one))
  if (about && !order) return
  const buyer = order ? aboutOrder(order) : { shop_id: 1, customer_name: '' }
  const thread = openThread(store, { ...buyer, ...known }, timeOf(0), idPrefix)

  for (const [position, line] of lines.entries()) {
    const { says, picture, ...marks } = typeof line === 'string' ? { says: line, picture: undefined } : line
    const photo = { source: thread.marketplace, kind: 'image', url: goodPicture(thread.product_sku ?? ''), ...picture }
    const said = { text: says.slice(2).replace('{ttn}', order?.ttn ?? ''), attachments: picture ? [photo] : [] }
    const message = says.startsWith('<')
      ? receiveChatMessage(store, thread.id, said, timeOf(position))
      : addMessage(store, thread.id, 'out', said, timeOf(position)).message
    store.chatMessage.put({ ...message, ...marks })
  }
  changeThread(store, thread.id, { unread_count: isUnread ? 1 : 0 })
}

function seedComments(store: Store, ago: (days: number) => string) {
  const comment = (author_username: string, text: string, sku: string, days: number, more = {}) =>
    receiveComment(store, { shop_id: 1, author_username, text, is_read: days > 0.5, ...more }, sku, ago(days))
  comment('andrii.bilous', 'Брав батькам — задоволені!', 'NZH-6', 9)
  comment('promo_boost_24', 'Розкрутка акаунтів, пишіть у директ', 'SVCH-L', 2, { hidden: true })
  const reply = { reply_text: 'Так, є білий — 549 грн.', replied_at: ago(0.95) }
  comment('nata.kravets', 'А в інших кольорах є?', 'TK-450', 1, reply)
  comment('daryna_home', 'Покажіть ближче, будь ласка', 'ZVR-800', 0.09, { media_type: 'LIVE' })
  comment('kate.lytvyn', 'Яка ціна пледа? І чи можна прати в машинці?', 'PLD-150', 0.03)
}

const TEMPLATES = [
  { label: 'Вітання', text: 'Добрий день, {CUSTOMER}! Дякуємо за звернення. Чим можемо допомогти?' },
  { label: 'Є в наявності', text: 'Так, товар є в наявності. Замовлення до 15:00 відправляємо того ж дня.' },
  { label: 'Дані для відправки', text: 'Напишіть, будь ласка, ПІБ і телефон отримувача, місто та номер відділення.' },
  { label: 'Запит на відгук', text: REVIEW_REQUEST_TEXT, is_review_request: true },
]
const FOR_CHATS = { viber_on: false, viber_statuses: [], viber_payments: [], viber_carriers: [], order_only: false }

export const chatSeed: Seed = {
  name: 'chat',
  version: 3,
  accounts: ['owner', 'demo'],
  run: ({ name, store, ago }) => {
    for (const template of TEMPLATES)
      store.chatTemplate.put({ id: store.chatTemplate.nextId(), is_review_request: false, ...FOR_CHATS, ...template })
    for (const story of MARKETPLACE_STORIES) tell(store, story, ago)
    if (name !== 'owner') return
    const shop = store.shop.get(1)
    const telegram_business = { enabled: true, via: 'service', name: 'Олена Ковальчук', can_reply: true }
    if (shop) store.shop.put({ ...shop, telegram_business })
    const numbers = { viber_number: '380671234567', whatsapp: '380671234567', tiktok: '7291840056' }
    for (const [channel, address] of Object.entries(numbers))
      store.gateway.put({ id: `${channel}:1`, shop_id: 1, address, hook: `demo-${channel}`, last_event_at: null })
    for (const story of MESSENGER_STORIES) tell(store, story, ago)
    seedComments(store, ago)
  },
}
