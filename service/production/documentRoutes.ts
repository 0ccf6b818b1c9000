import { mayUseShop } from '@/core/access'
import { DOCUMENT_KIND_KEYS, type DocumentItemSuggestion, type VchasnoStatusRecord } from '@/production/documents'
import { documentTexts } from '@/production/documentTexts'
import { file } from '../core/answers'
import { kyivDay } from '../core/days'
import { field, type Input } from '../core/fields'
import { playedAnswer, playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { askedShop, secretOf, shopOf } from '../shops/shopFacts'
import { goodsToSell } from '../stock/goodsToSell'
import { newestFirst, optionalId, optionalText, RIGHT, STOCK_RIGHT, someQuantityField } from './asked'
import { type DocumentFacts, nextNumber, saveDocument } from './documentFacts'
import { documentPdf } from './documentPdf'

const SIGNED_AFTER_MS = 60_000
const MOST_SUGGESTIONS = 12

const KIND = field.oneOf(DOCUMENT_KIND_KEYS)
const LINE = field.object({
  name: field.filled(300),
  qty: someQuantityField(),
  unit: field.filled(10),
  price: field.amount(),
})
const DOCUMENT = {
  doc_type: KIND,
  shop_id: optionalId(),
  number: optionalText(40),
  doc_date: field.maybe(field.day()),
  buyer_name: optionalText(300),
  buyer_edrpou: optionalText(20),
  buyer_address: optionalText(300),
  vat_percent: field.number(0, 100),
  note: optionalText(1_000),
  items: field.list(LINE, 500),
}

/** A document without a ФОП is only for those who may use them all. */
const isOpenTo = ({ user }: RouteCall, shopId: number | null | undefined) => mayUseShop(user, shopId ?? 0)

function askedDocument(call: RouteCall): DocumentFacts {
  const document = call.store.salesDocument.get(Number(call.params.id))
  return document && isOpenTo(call, document.seller?.shop_id) ? document : refuse(404, 'Документ не знайдено')
}

function save(call: RouteCall<Input<typeof DOCUMENT>>, old?: DocumentFacts) {
  const { body } = call
  if (body.shop_id === null && !isOpenTo(call, null)) refuse(400, 'Оберіть ФОП, від якого виписуєте документ')
  if (body.shop_id !== null && body.shop_id !== old?.seller?.shop_id) askedShop(call, body.shop_id)
  return saveDocument(call.store, { ...body, doc_date: body.doc_date ?? kyivDay(call.now) }, old)
}

export default [
  route('GET /api/production/documents', { ...RIGHT, query: { doc_type: KIND.optional() } }, (call) => {
    const { doc_type } = call.query
    const documents = doc_type ? call.store.salesDocument.where('doc_type', doc_type) : call.store.salesDocument.all()
    return { items: newestFirst(documents.filter(({ seller }) => isOpenTo(call, seller?.shop_id))) }
  }),
  route(
    'GET /api/production/documents/next-number',
    { ...RIGHT, query: { doc_type: KIND, shop_id: optionalId() } },
    ({ store, query, now }) => ({
      number: nextNumber(store, query.doc_type, query.shop_id, kyivDay(now)),
    }),
  ),
  route(
    'GET /api/production/documents/item-search',
    { ...RIGHT, query: { q: field.cut(200) } },
    (call): { items: DocumentItemSuggestion[] } => {
      const found = goodsToSell(call, call.query.q, MOST_SUGGESTIONS)
      return { items: found.map(({ row, qty, name, price }) => ({ name, sku: row.id, qty: qty ?? 0, price })) }
    },
  ),
  route('POST /api/production/documents', { ...RIGHT, body: DOCUMENT }, (call) => save(call)),
  route('GET /api/production/documents/:id', RIGHT, askedDocument),
  route('PATCH /api/production/documents/:id', { ...RIGHT, body: DOCUMENT }, (call) => save(call, askedDocument(call))),
  route('DELETE /api/production/documents/:id', STOCK_RIGHT, (call) => {
    call.store.salesDocument.remove(askedDocument(call).id)
  }),
  route('GET /api/production/documents/:id/pdf', RIGHT, (call) => {
    const document = askedDocument(call)
    const name = `${documentTexts(document).fileName}.pdf`
    return file({ name, type: 'application/pdf', isInline: true, bytes: () => documentPdf(document) })
  }),
  route('POST /api/production/documents/:id/send-vchasno', RIGHT, (call) => {
    const document = askedDocument(call)
    const shop = shopOf(call.store, document.seller?.shop_id) ?? refuse(409, 'Оберіть у документі ФОП (продавця)')
    if (!secretOf(shop, 'vchasno_edo_token'))
      refuse(409, `Для «${shop.name}» не підключено Вчасно.ЕДО — додайте ключ у налаштуваннях ФОП`)
    if (document.vchasno && !document.vchasno.is_refused) refuse(409, 'Документ уже надіслано у Вчасно')
    call.store.salesDocument.put({
      ...document,
      vchasno: { sent_at: call.at, is_refused: playsIn('refused', document.note) },
    })
    return playedAnswer({ ok: true }, document.note)
  }),
  route('GET /api/production/documents/:id/vchasno-status', RIGHT, (call): VchasnoStatusRecord => {
    const { sent_at, is_refused } = askedDocument(call).vchasno ?? refuse(409, 'Документ ще не надіслано у Вчасно')
    if (is_refused) return { label: 'Відхилено отримувачем', signed: false, rejected: true }
    const signed = call.now.getTime() - Date.parse(sent_at) >= SIGNED_AFTER_MS
    return { label: signed ? 'Підписано' : 'Очікує підпису', signed, rejected: false }
  }),
]
