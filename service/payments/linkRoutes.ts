import { mayUseShop } from '@/core/access'
import { formatUah } from '@/core/format'
import { isValidIban } from '@/core/taxCodes'
import {
  BANK_TEXT_LENGTH,
  type IbanTemplateRecord,
  isBankAmount,
  type PaymentLinkRecord,
  receiverOf,
  type Transfer,
  WRONG_IBAN,
} from '@/payments/paymentLink'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { findOrder } from '../orders/orderIndex'
import { askedShop, inForce, shopRecord } from '../shops/shopFacts'
import { checkAskable, sumToPay } from './askable'
import { isOutdated, makePayLink, makeVisitorsLink, payLinkRecord, payLinkUrl } from './payLinkFacts'

declare module '../core/facts' {
  interface Facts {
    ibanTemplate: IbanTemplateRecord
  }
}

const NAME = field.filled(BANK_TEXT_LENGTH, 'Вкажіть отримувача')
const PURPOSE = field.text(BANK_TEXT_LENGTH).default('')

function checkTransfer({ receiver_name, receiver_iban, receiver_code, amount, purpose }: Transfer) {
  // Banks read the lines of a bank link by their position.
  if (/[\p{Cc}\p{Zl}\p{Zp}]/u.test(receiver_name + purpose)) refuse(422, 'Назва й призначення пишуться в один рядок')
  if (!isValidIban(receiver_iban)) refuse(422, WRONG_IBAN)
  if (!/^\d{8,10}$/.test(receiver_code)) refuse(422, 'ЄДРПОУ — 8 цифр, РНОКПП (ІПН) — 10 цифр')
  if (amount && !(isBankAmount(amount) && Number(amount) > 0)) refuse(422, 'Сума має бути більшою за нуль, до копійок')
}

export default [
  route(
    'POST /api/payment-links',
    {
      right: 'public',
      body: {
        kind: field.oneOf(['payment', 'template']).default('payment'),
        receiver_name: NAME,
        receiver_iban: field.text(40),
        receiver_code: field.text(20),
        amount: field.text(20).default(''),
        purpose: PURPOSE,
        shop_id: field.maybe(field.id()),
        order_id: field.text(60).optional(),
        order_marketplace: field.maybe(field.text(40)),
      },
    },
    ({ body: { shop_id, order_id, order_marketplace, ...link }, common, session, user, storeOf, origin, at }) => {
      checkTransfer(link)
      if (!session || !user) return { url: payLinkUrl(origin, makeVisitorsLink(common, link, at)) }
      const store = storeOf(session.account)
      const shop = shop_id ? store.shop.get(shop_id) : undefined
      const found = order_id ? findOrder(store, order_id, order_marketplace) : undefined
      const order = found && mayUseShop(user, found.shop_id) ? found : null
      if (order) {
        checkAskable(order)
        const rest = sumToPay(order)
        // Its page would refuse the buyer.
        if (rest > 0 && Number(link.amount) > rest)
          refuse(409, `За цим замовленням можна сплатити ще ${formatUah(rest, { unit: 'грн', digits: 'exact' })}`)
      }
      const own = {
        shop_id: shop && mayUseShop(user, shop.id) ? shop.id : null,
        order_id: order?.id ?? null,
      }
      return { url: payLinkUrl(origin, makePayLink(store, { ...link, ...own }, at)) }
    },
  ),
  route('GET /api/payment-links/:code', { right: 'public' }, (call): PaymentLinkRecord => {
    const code = call.params.code ?? ''
    const store = call.openCode('pay', code)?.store ?? null
    const link = call.common.payLink.get(code)
    if (!link || (link.account !== null && !store)) return refuse(404, 'Посилання не знайдено')
    if (isOutdated(link, call.now)) refuse(410, 'Термін дії посилання минув. Попросіть у продавця нове.')
    return payLinkRecord(link, store)
  }),

  // A shop has one permanent link, which may be printed already: it takes the requisites as they are now.
  route('POST /api/shops/:id/pay-template', { right: 'settings' }, (call) => {
    const { store, common, session, origin, at } = call
    const shop = inForce(store, askedShop(call))
    if (!shopRecord(shop).has_requisites) refuse(400, 'Спершу заповніть реквізити ФОПа')
    const known = common.payLink
      .where('account', session.account)
      .find(({ kind, shop_id }) => kind === 'template' && shop_id === shop.id)
    const transfer = { ...receiverOf(shop), amount: '', purpose: '' }
    const link = makePayLink(store, { ...transfer, id: known?.id, kind: 'template', shop_id: shop.id }, at)
    return { url: payLinkUrl(origin, link) }
  }),

  route('GET /api/me/iban-templates', { right: 'member' }, ({ store }) => ({
    items: [...store.ibanTemplate.all()].sort((one, other) => one.id - other.id),
  })),
  route(
    'POST /api/me/iban-templates',
    { right: 'invoices', body: { name: NAME, iban: field.text(40), code: field.text(20), purpose: PURPOSE } },
    ({ store, body }): IbanTemplateRecord => {
      const { name, iban, code, purpose } = body
      checkTransfer({ receiver_name: name, receiver_iban: iban, receiver_code: code, amount: '', purpose })
      const id = store.ibanTemplate.find('iban', iban)?.id ?? store.ibanTemplate.nextId()
      return store.ibanTemplate.put({ ...body, id })
    },
  ),
  route('DELETE /api/me/iban-templates/:id', { right: 'invoices' }, ({ store, params }) => {
    store.ibanTemplate.remove(Number(params.id))
  }),
]
