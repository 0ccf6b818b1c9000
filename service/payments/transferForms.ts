import { parseAmount } from '@/core/format'
import { BANKS } from '@/shops/incomings'
import type { Due } from '../core/due'
import { accountOf, type Store } from '../core/facts'
import { rounded } from '../core/money'
import { outsideForm } from '../core/outside'
import { refuse } from '../core/refusal'
import { keyProblem } from '../shops/bankBalances'
import type { BankAccountFacts } from '../shops/bankFacts'
import { shopOf, shopRecord } from '../shops/shopFacts'
import { type BankTransfer, receiveTransfer } from './incomingMoney'
import { payLinkRecord } from './payLinkFacts'

/** Accounts whose statements the seller has connected: of no others would Kordyx ever hear. */
const watchedAccounts = (store: Store) =>
  store.bankAccount.all().filter(({ shop_id, provider }) => {
    const shop = store.shop.get(shop_id)
    return shop && shopRecord(shop)[`has_${provider}`]
  })

declare module '../core/facts' {
  interface Facts {
    /** It lies on an account whose key has ended: the next statement that the bank gives tells of it. */
    unreadTransfer: BankTransfer & { id: number; at: string }
  }
}
const isReadable = (store: Store, { shop_id, provider }: Pick<BankTransfer, 'shop_id' | 'provider'>, now: Date) => {
  const shop = store.shop.get(shop_id)
  return shop !== undefined && shopRecord(shop)[`has_${provider}`] && !keyProblem(store, { provider }, shop, now)
}
export const readMissedTransfers: Due = ({ store, now, at }) => {
  for (const { id, at: came_at, ...transfer } of store.unreadTransfer.all())
    if (isReadable(store, transfer, now)) {
      store.unreadTransfer.remove(id)
      receiveTransfer(store, transfer, at, came_at)
    }
}

interface Typed {
  amount: string
  payer: string
  purpose: string
}
function transfer(store: Store, { shop_id, provider }: BankAccountFacts, typed: Typed, at: string): string {
  const amount = rounded(parseAmount(typed.amount) ?? 0)
  if (!(amount > 0 && amount < 1e9)) refuse(422, 'Вкажіть суму переказу')
  const told = { ...typed, shop_id, provider, amount }
  if (!isReadable(store, told, new Date(at))) {
    store.unreadTransfer.put({ id: store.unreadTransfer.nextId(), ...told, at })
    return 'Гроші на рахунку, але банк не приймає ключа: Kordyx дізнається про них, щойно ключ оновлять.'
  }
  const { order, invoice, dropper_order } = receiveTransfer(store, told, at)
  const isWhole = order && store.order.get(order.id)?.payment_status === 'paid'
  if (order)
    return `Переказ надійшов: ${isWhole ? `замовлення №${order.order_id} оплачено` : `передоплата за №${order.order_id}`}.`
  if (invoice) return `Переказ надійшов: рахунок ${invoice.number} ${invoice.paid_at ? '' : 'ще не '}оплачено.`
  if (dropper_order)
    return `Переказ надійшов: це оплата замовлення дропера №${dropper_order}, її підтверджує продавець.`
  return 'Переказ надійшов і чекає у виписці: за призначенням і сумою він нічого не оплачує.'
}

const payer = { label: 'Платник', initial: 'Савчук Ірина Петрівна' }

export default [
  outsideForm({
    key: 'pay-link',
    title: 'Покупець платить за посиланням',
    button: 'Сплатити',
    fields: { link: { label: 'Посилання на оплату' }, amount: { label: 'Сума, якщо її немає в посиланні' }, payer },
    act: ({ store, common, values, at }) => {
      const link = common.payLink.get(/\/pay\/(\w+)/.exec(values.link)?.[1] ?? '')
      if (link?.account !== accountOf(store)) return refuse(404, 'У цього акаунта немає такого посилання')
      const { receiver_iban, amount } = payLinkRecord(link, store)
      const account = watchedAccounts(store).find(({ shop_id }) => shopOf(store, shop_id)?.iban === receiver_iban)
      if (!account) return 'Гроші пішли на рахунок, виписку якого не підключено: Kordyx про них не дізнається.'
      return transfer(store, account, { ...values, amount: amount || values.amount, purpose: link.purpose }, at)
    },
  }),
  outsideForm({
    key: 'transfer',
    title: 'Переказ за реквізитами',
    button: 'Переказати',
    fields: {
      bank: {
        label: 'На рахунок',
        options: (store) =>
          watchedAccounts(store).map(({ id, shop_id, provider }) => ({
            value: id,
            label: `${store.shop.get(shop_id)?.name} · ${BANKS[provider].name}`,
          })),
      },
      amount: { label: 'Сума, грн' },
      purpose: { label: 'Призначення', initial: 'Оплата замовлення №' },
      payer,
    },
    act: ({ store, values, at }) => {
      const account = watchedAccounts(store).find(({ id }) => id === values.bank)
      return transfer(store, account ?? refuse(404, 'Рахунок не підключено'), values, at)
    },
  }),
]
