/*
 * Lets a shop set its Telegram channel, draft a post for a product and publish it. The channel is
 * stored with the storefront settings in normalised form, and publishing later reads it from
 * there. Drafting only returns a caption; the publish route takes its text from the request body,
 * so an edited draft is what goes out. Publishing runs every check before it queues the message
 * and logs the action.
 */
import { type ManualProductRecord, qtyToSell } from '@/catalogue/manualProduct'
import type { TelegramChannelSettings } from '@/catalogue/storefront'
import { excerpt } from '../ads/adTexts'
import { logAction } from '../core/actionLog'
import { askAi } from '../core/ai'
import { field } from '../core/fields'
import { shownSum } from '../core/money'
import { sendOut } from '../core/outbox'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { askedShop, meantShop, shopRecord } from '../shops/shopFacts'
import { askedProduct } from './productRoutes'
import { changeStorefront, storefrontOf } from './storefrontFacts'

const NO_BOT = 'Спершу підключіть Telegram-бота в налаштуваннях ФОПа'
/** Telegram's own limits. */
const LONGEST = { caption: 1_024, text: 4_096 }

/**
 * Empty input gives null, which clears the saved channel. A numeric chat id of 5 to 20 digits,
 * with or without a minus, is kept as typed.
 */
function channelOf(typed: string): string | null {
  if (!typed) return null
  if (/^-?\d{5,20}$/.test(typed)) return typed
  const [, name] = /^(?:@|(?:https?:\/\/)?t\.me\/)?([a-z]\w{3,31})$/i.exec(typed) ?? []
  return name ? `@${name}` : refuse(400, 'Вкажіть @username каналу або його chat_id')
}

function captionOf(
  { name_uk, description, price, variations }: ManualProductRecord,
  storefront: string | null,
): string {
  const sizes = variations.filter((size) => qtyToSell(size) > 0)
  // A size without its own price takes the product's. With a product price of 500 and stocked
  // sizes priced null and 650, this gives [500, 650] and the post says "від" 500. With nothing in
  // stock the product price stands alone, and a null one leaves the list empty, dropping the price
  // line.
  const prices = (sizes.length > 0 ? sizes.map((one) => one.price ?? price) : [price]).filter((one) => one !== null)
  const facts = [
    prices.length > 0 && `💰 Ціна: ${new Set(prices).size > 1 ? 'від ' : ''}${shownSum(Math.min(...prices))}`,
    sizes.length > 0 && `📏 Розміри: ${sizes.map(({ size }) => size).join(', ')}`,
    '🚚 Доставка Новою Поштою по Україні',
  ]
  const call = storefront ? `Замовити: ${storefront}` : 'Щоб замовити — напишіть нам 💬'
  return [`✨ ${name_uk}`, description && excerpt(description, 500), facts.filter(Boolean).join('\n'), call]
    .filter(Boolean)
    .join('\n\n')
}

export default [
  route('GET /api/manual/tg-channel', { right: 'catalog' }, (call): TelegramChannelSettings => {
    const shop = shopRecord(meantShop(call))
    return { channel: storefrontOf(call.store, shop.id).tg_channel, has_bot: shop.has_telegram_bot }
  }),
  route('POST /api/manual/tg-channel', { right: 'catalog', body: { channel: field.text() } }, (call) => {
    const shop = shopRecord(meantShop(call))
    if (!shop.has_telegram_bot) refuse(409, NO_BOT)
    changeStorefront(call.store, shop.id, { tg_channel: channelOf(call.body.channel) })
  }),
  route('POST /api/manual/products/:id/generate-post', { right: 'catalog' }, (call) => {
    const { store, origin, at } = call
    const { record } = askedProduct(call)
    const { slug } = storefrontOf(store, record.shop_id)
    const prompt = `${record.name_uk}\n${record.description ?? ''}`
    const caption = askAi(store, { feature: 'tg_post', prompt }, at, () =>
      captionOf(record, slug && `${origin}/s/${slug}`),
    )
    return playedAnswer({ caption }, prompt)
  }),
  route(
    'POST /api/manual/products/:id/publish-tg',
    { right: 'catalog', body: { caption: field.exact(LONGEST.text) } },
    (call) => {
      const { store, common, now, at } = call
      const { caption } = call.body
      const { shop_id, name_uk, image_url } = askedProduct(call).record
      if (!caption.trim()) refuse(400, 'Текст поста порожній')
      if (!shopRecord(askedShop(call, shop_id)).has_telegram_bot) refuse(409, NO_BOT)
      const to =
        storefrontOf(store, shop_id).tg_channel ?? refuse(409, 'Вкажіть Telegram-канал у налаштуваннях вітрини')
      // The body field already caps text at 4096, but a photo caption has the tighter limit: 1500
      // characters pass for a product without an image and are refused with one.
      if (image_url && caption.length > LONGEST.caption) refuse(400, `Підпис до фото — до ${LONGEST.caption} символів`)
      // Comes before sendOut and logAction, so a refused post leaves neither a queued message nor
      // a log entry.
      if (playsIn('refused', to, caption)) refuse(400, 'Telegram не прийняв пост: перевірте, чи бот — адмін каналу')
      const link = image_url?.startsWith('/') ? { label: 'Фото', address: image_url } : undefined
      sendOut(common, now, { kind: 'telegram', to, subject: 'Пост у Telegram', text: caption, link })
      logAction(store, 'product', `«${name_uk}» опубліковано в ${to}`, at, shop_id)
      return playedAnswer({ ok: true }, caption)
    },
  ),
]
