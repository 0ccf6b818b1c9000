import { ownSku, skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { askAi } from '../core/ai'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { refuseDisconnected } from '../shops/shopFacts'
import { askedCard } from './asked'
import { isRefusing, type ListingFacts, renewCard } from './cardFacts'
import type { StockFacts } from './stockFacts'

const promCard = { shop_id: field.id(), product_id: field.id() }

const WORDS = {
  uk: {
    opening: (name: string) => `${name} — практична річ на щодень і вдалий подарунок.`,
    heading: 'Характеристики:',
    labels: ['Бренд', 'Категорія', 'Вага', 'Розмір в упаковці', 'Артикул'],
    closing: 'Перевіряємо кожен товар перед відправкою. Обмін і повернення — протягом 14 днів.',
  },
  ru: {
    opening: (name: string) => `${name} — практичная вещь на каждый день и удачный подарок.`,
    heading: 'Характеристики:',
    labels: ['Бренд', 'Категория', 'Вес', 'Размер в упаковке', 'Артикул'],
    closing: 'Проверяем каждый товар перед отправкой. Обмен и возврат — в течение 14 дней.',
  },
}

/** The played AI writes what the card and its row know, and nothing more. */
function describe(card: ListingFacts, row: StockFacts | undefined, language: 'uk' | 'ru'): string {
  const { opening, heading, labels, closing } = WORDS[language]
  const sides = [row?.length_cm, row?.width_cm, row?.height_cm]
  const values = [
    card.brand,
    language === 'uk' && row?.category,
    row?.weight_kg && `${row.weight_kg.toLocaleString('uk-UA')} кг`,
    sides.every(Boolean) && `${sides.join('×')} см`,
    ownSku(card.orig_sku ?? card.sku),
  ]
  const facts = values.flatMap((value, place) => (value ? [`• ${labels[place]}: ${value}`] : []))
  const name = language === 'ru' ? (card.name_ru ?? card.name) : card.name
  return [opening(name), facts.length > 0 && [heading, ...facts].join('\n'), closing].filter(Boolean).join('\n\n')
}

/** Name and description of a card at Prom. */
export default [
  route('POST /api/products/content/ai-draft', { right: ['stock', 'products'], body: promCard }, (call) => {
    const { store, at, body } = call
    const card = askedCard(call, { ...body, marketplace: 'prom' })
    const row = store.stock.get(card.sku)
    const draft = askAi(
      store,
      { feature: 'product_description', prompt: `${card.name} ${row?.ttn_name ?? ''}` },
      at,
      () => ({
        uk: describe(card, row, 'uk'),
        ru: describe(card, row, 'ru'),
        name_uk: card.name,
        name_ru: card.name_ru ?? card.name,
        old_len: card.description?.length ?? 0,
      }),
    )
    return playedAnswer(draft, row?.ttn_name ?? '')
  }),
  /** What is sent empty stays as it is. */
  route(
    'POST /api/products/content',
    {
      right: 'prices',
      body: {
        ...promCard,
        language: field.oneOf(['uk', 'ru']),
        name: field.maybe(field.text(110)),
        description: field.maybe(field.text(50_000)),
      },
    },
    (call) => {
      const { store, at } = call
      const { shop_id, product_id, language, name, description } = call.body
      const card = askedCard(call, { shop_id, product_id, marketplace: 'prom' })
      refuseDisconnected(store, shop_id, 'prom')
      if (isRefusing(store, card)) refuse(400, 'Prom не прийняв зміни')
      const texts =
        language === 'uk'
          ? { name: name || card.name, description: description || card.description }
          : { name_ru: name || card.name_ru, description_ru: description || card.description_ru }
      renewCard(store, { ...card, ...texts })
      logAction(store, 'product', `${skuOrName(card.sku, card)}: змінено назву чи опис на Prom`, at)
      return playedAnswer({ ok: true }, store.stock.get(card.sku)?.ttn_name ?? '')
    },
  ),
]
