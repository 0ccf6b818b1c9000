/*
 * Lets a seller list, save, correct, delete and export product drafts. Each handler gets the
 * account's store and the request time, reads drafts through `askedDraft` or `askedDrafts`, and
 * saves a changed copy with `putDraft`. POST saves the card's texts and photos as a whole, while
 * PATCH changes just the fields that were sent and is where price, article and quantity come in.
 * The export marks its drafts and turns them into rows of one sheet, whose characteristic columns
 * grow with the draft that has the most.
 */
import { specsOf } from '@/ai_cards/listingDraft'
import { MOST_DRAFT_PHOTOS } from '@/ai_cards/productCard'
import { later } from '../core/days'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import { refuse, route } from '../core/route'
import { workbookFile } from '../core/tables'
import {
  addDraft,
  askedDraft,
  askedDrafts,
  type DraftFacts,
  draftRecord,
  oldPriceOf,
  putDraft,
  refuseDemo,
  TRANSLATION_MS,
  withPriceOnSale,
} from './draftFacts'

const right = 'listing'
/**
 * A photo is a web address or a path under `/api/`; the export puts the origin before such a path.
 */
const PHOTO = field.filled(2_000).refine((address) => /^(https?:\/\/|\/api\/)/i.test(address), 'Некоректна адреса фото')
const PHRASES = field.list(field.text(300), 100)
/**
 * Null passes and clears a price, while a field that was left out stays undefined and changes
 * nothing.
 */
const PRICE = field.maybe(field.number(0.01, 1e9).transform(rounded))
export const DRAFT_IDS = field.list(field.id(), 5_000)

const EXPORT_COLUMNS = [
  'Код_товару',
  'Назва_позиції',
  'Назва_позиції_укр',
  'Пошукові_запити',
  'Пошукові_запити_укр',
  'Опис',
  'Опис_укр',
  'Ціна',
  'Знижка',
  'Валюта',
  'Одиниця_виміру',
  'Посилання_зображення',
  'Наявність',
  'Кількість',
]
const SPEC_COLUMNS = ['Назва_Характеристики', 'Одиниця_виміру_Характеристики', 'Значення_Характеристики']

/**
 * The order of the cells must match EXPORT_COLUMNS. With an old price the sheet gets that and the
 * difference: 1000 and 900 give a price of 1000 and a discount of 100. Missing Russian texts fall
 * back to the Ukrainian ones.
 */
function exportRow(draft: DraftFacts, origin: string) {
  const old = oldPriceOf(draft)
  return [
    draft.sku,
    draft.title_ru || draft.title,
    draft.title,
    draft.keywords_ru.join(', '),
    draft.keywords.join(', '),
    draft.description_ru || draft.description,
    draft.description,
    old ?? draft.price,
    old && rounded(old - (draft.price ?? 0)),
    draft.currency,
    'шт.',
    draft.photos.map((address) => (address.startsWith('/') ? origin + address : address)).join(', '),
    draft.quantity > 0 ? '+' : '-',
    draft.quantity,
    ...Object.entries(specsOf(draft)).flatMap(([name, value]) => [name, '', value]),
  ]
}

export default [
  route('GET /api/listing/drafts', { right }, ({ store, at }) => ({
    items: store.listingDraft
      .all()
      .map((draft) => draftRecord(store, draft, at))
      .sort((one, other) => other.id - one.id),
  })),

  route(
    'POST /api/listing/drafts',
    {
      right,
      body: {
        id: field.maybe(field.id()),
        source_url: field.maybe(field.text(2_000)).default(null),
        title: field.text(300),
        titles: PHRASES.default([]),
        description: field.text(50_000).default(''),
        characteristics: field.record(field.text(1_000), 200).default({}),
        keywords: PHRASES.default([]),
        photos: field.list(PHOTO, MOST_DRAFT_PHOTOS).default([]),
        photos_only: field.flag().default(false),
        base_photos: field.maybe(field.list(field.text(2_000), MOST_DRAFT_PHOTOS)),
      },
    },
    (call) => {
      refuseDemo(call)
      const { store, at } = call
      const { id, photos_only, base_photos, ...card } = call.body
      const warnings = card.photos.length > 0 ? [] : ['Чернетку збережено без фото']
      if (!id) return { id: addDraft(store, card, at).id, warnings }
      const draft = askedDraft(store, id)
      if (photos_only) {
        const isKnown = (photos: string[]) => JSON.stringify(photos) === JSON.stringify(draft.photos)
        // A photo save is refused only if the stored list is neither the one the client began with
        // nor the one it sends. With [A, B] stored, a repeated save of [A, B] that began from [A]
        // therefore passes.
        if (base_photos && !isKnown(base_photos) && !isKnown(card.photos))
          refuse(409, {
            photos: draft.photos,
            message: 'Фото в чернетці змінились в іншому вікні — підтягнули актуальні',
          })
        putDraft(store, { ...draft, photos: card.photos })
        return { id, warnings }
      }
      // Only a new title or description sets a time for the Russian texts; new keywords,
      // characteristics or photos leave `next` as it is.
      const isReworded = card.title !== draft.title || card.description !== draft.description
      const next = isReworded ? { ...draft.next, russian: later(at, TRANSLATION_MS) } : draft.next
      // Card fields that were left out arrive as their defaults and replace what was stored, so
      // characteristics are not merged here. Price, article and quantity are not part of `card`
      // and stay.
      putDraft(store, { ...draft, ...card, next })
      return { id, warnings }
    },
  ),

  route(
    'PATCH /api/listing/drafts/:id',
    {
      right,
      body: {
        price: PRICE,
        rz_price_old: PRICE,
        sku: field.text(25).optional(),
        quantity: field.whole(0, 1_000_000).optional(),
        color: field.filled(100).optional(),
        brand: field.filled(100).optional(),
        title_ru: field.filled(110).optional(),
        description_ru: field.filled(50_000).optional(),
        keywords_ru: PHRASES.optional(),
      },
    },
    ({ store, at, params, body: { rz_price_old, color, brand, ...plain } }) => {
      const stored = askedDraft(store, Number(params.id))
      // Once either price is sent, the other one comes from `withPriceOnSale` and not from the
      // stored draft.
      const isRepriced = plain.price !== undefined || rz_price_old !== undefined
      const draft = isRepriced ? withPriceOnSale(store, stored, at) : stored
      const changed: DraftFacts = {
        ...draft,
        ...plain,
        ...(plain.quantity !== undefined && { quantityAt: at }),
        characteristics: { ...specsOf(draft), ...(color && { Колір: color }), ...(brand && { Бренд: brand }) },
        rozetka: rz_price_old === undefined ? draft.rozetka : { ...draft.rozetka, price_old: rz_price_old },
      }
      // Compared after the merge, so that one new price is checked against the other that was
      // kept, and before `putDraft`, so that a refusal saves nothing. Equal prices are refused,
      // too.
      if (rz_price_old && rz_price_old <= (changed.price ?? 0)) refuse(400, 'Стара ціна має бути більшою за ціну')
      return draftRecord(store, putDraft(store, changed), at)
    },
  ),

  route('DELETE /api/listing/drafts/:id', { right }, ({ store, params }) => {
    store.listingDraft.remove(askedDraft(store, Number(params.id)).id)
  }),

  route(
    'POST /api/listing/drafts/export/prom.xlsx',
    { right, body: { ids: DRAFT_IDS } },
    ({ store, body, origin, at }) => {
      const drafts = askedDrafts(store, body.ids)
      // One draft without a price stops the whole export before any status changes.
      if (drafts.some(({ price }) => !price)) refuse(400, 'Вкажіть ціну для всіх обраних товарів')
      for (const draft of drafts) if (draft.status === 'draft') putDraft(store, { ...draft, status: 'exported' })
      // Two drafts with 2 and 5 characteristics give 14 + 5 × 3 = 29 columns, and the shorter row
      // ends after 20 cells.
      const mostSpecs = Math.max(...drafts.map((draft) => Object.keys(specsOf(draft)).length))
      const titles = [...EXPORT_COLUMNS, ...Array.from({ length: mostSpecs }, () => SPEC_COLUMNS).flat()]
      const rows = drafts.map((draft) => exportRow(withPriceOnSale(store, draft, at), origin))
      return workbookFile('prom-import.xlsx', [
        { name: 'Export Products Sheet', columns: titles.map((title) => ({ title })), rows },
      ])
    },
  ),
]
