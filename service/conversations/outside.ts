/*
 * Builds the forms that play the outside world of conversations: a buyer who writes, comments or
 * rings, and Instagram taking its access back. Each form lists its options from the store, and
 * most look the submitted choice up in the store again before acting on it. The changes to chats,
 * comments and calls go through the shared fact functions.
 */
import { providerName } from '@/conversations/call'
import { fileChannelOf, threadChannelLabel } from '@/conversations/chat'
import { ACCESS_LOST } from '@/conversations/instagram'
import { orderChannelLabel } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { outsideForm } from '../core/outside'
import { refuse } from '../core/route'
import { goodPicture } from '../demo/goods'
import { orderIndex } from '../orders/orderIndex'
import { buyerLineHtml } from './buyerLine'
import { endCall, liveCalls, playCalls, startCall } from './callFacts'
import { aboutOrder, isChannelConnected, openThread, receiveChatMessage } from './chatFacts'
import { receiveComment } from './commentFacts'
import { connectedPbxs } from './telephonyFacts'

/**
 * Viber stands here twice with the same marketplace. Only the external_id prefix separates the two
 * entries, so it has to travel with the marketplace wherever fileChannelOf or openThread is
 * called.
 */
const CHANNELS = [
  ...['telegram', 'instagram', 'prom', 'rozetka', 'olx', 'viber', 'whatsapp', 'tiktok'].map((marketplace) => ({
    marketplace,
    external_id: '',
  })),
  { marketplace: 'viber', external_id: 'vn:' },
]
const shopsOf = (store: Store) => store.shop.all().toSorted((one, other) => one.id - other.id)

/**
 * Gives one option for each connected channel of each shop: a shop with three channels and another
 * with one make four options. The value joins channel and shop id, because neither alone says
 * where a message goes.
 */
const openChannels = (store: Store) =>
  shopsOf(store).flatMap((shop) =>
    CHANNELS.filter((channel) => isChannelConnected(shop, fileChannelOf(channel))).map((channel) => ({
      ...channel,
      shop_id: shop.id,
      value: `${fileChannelOf(channel)}:${shop.id}`,
      label: `${threadChannelLabel(channel)} · ${shop.name}`,
    })),
  )
const instagramShops = (store: Store) =>
  shopsOf(store)
    .filter((shop) => isChannelConnected(shop, 'instagram'))
    .map(({ id, ig_username }) => ({ value: id, label: `@${ig_username}` }))

const write = outsideForm({
  key: 'chat',
  title: 'Покупець пише в чат',
  button: 'Написати',
  fields: {
    channel: { label: 'Куди', options: openChannels },
    name: { label: 'Імʼя (те саме продовжує розмову)', initial: 'Катерина Вовк' },
    phone: { label: 'Телефон покупця, якщо відомий' },
    text: { label: 'Повідомлення', initial: 'Добрий день! Термокухоль є в наявності?', isLong: true },
    picture: {
      label: 'Фото',
      // The empty value counts as "no" in act, which only tests whether picture is filled.
      options: () => [
        { value: '', label: 'Без фото' },
        { value: 'yes', label: 'Додати фото' },
      ],
    },
  },
  act({ store, at, values: { channel, name, phone, text, picture } }) {
    // The list is built anew on submit, so a channel that was disconnected after the page was
    // opened is refused here, before anything is written.
    const to = openChannels(store).find(({ value }) => value === channel) ?? refuse(409, 'Цей канал не підключено')
    if (!text && !picture) refuse(422, 'Напишіть текст або додайте фото')
    const { shop_id, marketplace } = to
    // A conversation goes on only if name, shop and channel all match. The channel is compared
    // through fileChannelOf, not by marketplace, so the same name on another channel opens a
    // thread of its own.
    const known = store.chatThread
      .where('customer_name', name)
      .find((thread) => thread.shop_id === shop_id && fileChannelOf(thread) === fileChannelOf(to))
    // The phone is used only when a new thread is opened; a known thread keeps what it has.
    const buyer = { shop_id, marketplace, customer_name: name, customer_phone: phone }
    const { id, product_sku } = known ?? openThread(store, buyer, at, to.external_id)
    // The photo shows the product that the thread is about, or TK-450 when the thread names none.
    const photo = {
      source: marketplace,
      kind: 'image',
      type: 'image',
      label: 'Фото',
      url: goodPicture(product_sku ?? 'TK-450'),
    }
    receiveChatMessage(store, id, { text, attachments: picture ? [photo] : [] }, at)
    return `Повідомлення надійшло: ${to.label}`
  },
})

const OFFERED_ORDERS = 60
/**
 * Both filters run before the cut, so the limit counts only orders that can be written about. With
 * 100 newest orders of which 20 qualify, the search goes on into older ones until 60 are found or
 * none are left.
 */
const ordersWithChat = (store: Store) =>
  orderIndex(store)
    .newestFirst.filter(({ marketplace }) => marketplace === 'prom' || marketplace === 'rozetka')
    .filter(({ shop_id, marketplace }) => isChannelConnected(store.shop.get(shop_id), marketplace))
    .slice(0, OFFERED_ORDERS)

const writeAboutOrder = outsideForm({
  key: 'order-chat',
  title: 'Покупець пише щодо замовлення',
  button: 'Написати в чат замовлення',
  fields: {
    order: {
      label: 'Замовлення',
      options: (store) =>
        ordersWithChat(store).map(({ id, marketplace, order_id, client_first_name, client_last_name }) => ({
          value: id,
          label: `${orderChannelLabel(marketplace)} #${order_id} · ${client_first_name} ${client_last_name}`,
        })),
    },
    text: { label: 'Відповідь покупця', initial: 'Скасуйте, будь ласка, вже не актуально', isLong: true },
  },
  act({ store, at, values }) {
    // The submitted value is compared as a number with the ids of the same limited list, so an
    // order that newer ones have pushed out of it since the page was opened gets a 404.
    const order =
      ordersWithChat(store).find(({ id }) => id === Number(values.order)) ?? refuse(404, 'Замовлення не знайдено')
    if (!values.text) refuse(422, 'Напишіть текст')
    // An order's thread is looked up by the order's id first, so a second message joins the first
    // instead of opening another thread.
    const thread = store.chatThread.find('order', order.id) ?? openThread(store, aboutOrder(order), at)
    receiveChatMessage(store, thread.id, { text: values.text }, at)
    return `Повідомлення надійшло в чат замовлення #${order.order_id}`
  },
})

/**
 * An empty choice becomes 0 through Number; that, an unknown id and a shop without Instagram all
 * end in the same 409.
 */
const askedInstagram = (store: Store, id: string) => {
  const shop = store.shop.get(Number(id))
  return shop && isChannelConnected(shop, 'instagram') ? shop : refuse(409, 'Instagram не підключено')
}
const comment = outsideForm({
  key: 'comment',
  title: 'Покупець коментує допис в Instagram',
  button: 'Прокоментувати',
  fields: {
    shop: { label: 'Чий допис', options: instagramShops },
    author: { label: 'Автор', initial: 'kateryna.vovk' },
    text: { label: 'Коментар', initial: 'Яка ціна?' },
  },
  act({ store, at, values: { shop, author, text } }) {
    const known = { shop_id: askedInstagram(store, shop).id, author_username: author, text }
    receiveComment(store, known, 'TK-450', at)
    return 'Коментар додано'
  },
})
const revoke = outsideForm({
  key: 'instagram-revoke',
  title: 'Instagram відкликає доступ',
  button: 'Відкликати',
  fields: { shop: { label: 'У кого', options: instagramShops } },
  act({ store, values }) {
    // Only the status changes; the shop's other fields are carried over by the spread.
    store.shop.put({ ...askedInstagram(store, values.shop), ig_status: ACCESS_LOST })
    return 'Доступ відкликано: Kordyx попросить перепідключити Instagram'
  },
})

const ring = outsideForm({
  key: 'ring',
  title: 'Покупець телефонує',
  button: 'Подзвонити',
  html: buyerLineHtml,
  fields: {
    line: {
      label: 'На яку лінію',
      options: (store) =>
        connectedPbxs(store).map(({ id, provider, shop_id }) => ({
          value: id,
          label: `${providerName(provider)} · ${store.shop.get(shop_id)?.name}`,
        })),
    },
    phone: { label: 'З номера (порожньо — покупець останнього замовлення)' },
    taken: {
      label: 'Що далі',
      options: () => [
        { value: '', label: 'Дзвонить 45 с: можна відповісти в браузері (E-chat)' },
        { value: 'yes', label: 'Менеджер бере слухавку на своєму телефоні' },
      ],
    },
  },
  act({ store, at, values }) {
    const pbx = connectedPbxs(store).find(({ id }) => id === values.line) ?? refuse(409, 'Телефонію не підключено')
    // An empty field takes the phone of the newest order that has one. If no order has, the call
    // starts with an empty phone and the final message calls the number hidden.
    const phone = values.phone || (orderIndex(store).newestFirst.find((order) => order.phone)?.phone ?? '')
    // Takes the first extension that is filled in; people whose entry is null are passed over. It
    // stays undefined when nobody has one.
    const extension = Object.values(pbx.user_ext).find(Boolean)
    // Without "taken" nothing is added to the call, so it is left ringing for somebody to answer.
    const talk = values.taken ? { extension, answersAfter: 6, talksFor: 120 } : {}
    return `Дзвінок з номера ${startCall(store, pbx, { direction: 'in', phone, ...talk }, at).phone || 'прихованого'}`
  },
})
const hangUp = outsideForm({
  key: 'hang-up',
  title: 'Покупець кладе слухавку',
  button: 'Покласти слухавку',
  fields: {},
  act({ store, at }) {
    // Calls are played up to this moment first, so that liveCalls picks from the current state and
    // only what is still live gets this moment as its end.
    playCalls({ store, at })
    for (const call of liveCalls(store)) endCall(store, call, at)
    return 'Дзвінків на лінії немає'
  },
})

export default [write, writeAboutOrder, comment, revoke, ring, hangUp]
