import type { B2bItem, B2bPayer } from '@/payments/invoice'
import { addDays, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { arriveOrder } from '../orders/orderFacts'
import { issueB2bInvoice } from './b2bFacts'
import { receivePayment } from './incomingMoney'
import { type InvoiceFacts, issueCardInvoice } from './invoiceFacts'
import { lookUpFirm } from './registry'

type Fate = 'paid' | 'canceled' | 'opened' | 'left'
type Buyer = [name: string, phone: string]
type DemoInvoice = { daysAgo: number; fate: Fate } & (
  | { amount: number; description: string; buyer?: Buyer }
  | { firm: string; pieces: number[]; discount?: number }
)

/** The oldest first, as they were numbered. */
const INVOICES: DemoInvoice[] = [
  {
    daysAgo: 40.9,
    fate: 'paid',
    amount: 2_340,
    description: 'Подарунковий набір',
    buyer: ['Оксана Марчук', '+380672218840'],
  },
  { daysAgo: 23.95, fate: 'paid', firm: '39614755', pieces: [24, 12], discount: 500 },
  {
    daysAgo: 16.8,
    fate: 'canceled',
    amount: 890,
    description: 'Доплата за більший розмір',
    buyer: ['Тарас Білий', '+380931140527'],
  },
  {
    daysAgo: 11.9,
    fate: 'paid',
    amount: 1_199,
    description: 'Замовлення з Instagram',
    buyer: ['Софія Руденко', '+380508873312'],
  },
  {
    daysAgo: 6.85,
    fate: 'opened',
    amount: 3_480,
    description: 'Передоплата за товар під замовлення',
    buyer: ['Ігор Ткач', '+380975562094'],
  },
  { daysAgo: 3.9, fate: 'paid', amount: 645.5, description: 'Доставка курʼєром по Києву' },
  { daysAgo: 1.95, fate: 'left', firm: '41739207', pieces: [10, 6, 4] },
  {
    daysAgo: 0.8,
    fate: 'opened',
    amount: 1_860,
    description: 'Замовлення з Telegram',
    buyer: ['Наталія Коваль', '+380634409176'],
  },
  {
    daysAgo: 0.04,
    fate: 'left',
    amount: 750,
    description: 'Бронь товару до пʼятниці',
    buyer: ['Дарина Лозова', '+380661937745'],
  },
]

function payerOf(edrpou: string): B2bPayer {
  const firm = lookUpFirm(edrpou)
  return { name: (firm.found && firm.name_short) || '', address: firm.found ? firm.address : '', edrpou, iban: '' }
}

function issue(store: Store, demo: DemoInvoice, at: string): InvoiceFacts {
  if ('amount' in demo) {
    const { amount, description, buyer: [customer_name = null, customer_phone = null] = [] } = demo
    const invoice = { shop_id: 1, amount, description, customer_name, customer_phone, hours: 48 }
    return issueCardInvoice(store, { ...invoice, provider: 'monobank' }, at)
  }
  const goods = store.stock.all().filter(({ price }) => price)
  const items = demo.pieces.flatMap((qty): B2bItem[] =>
    goods.slice(qty, qty + 1).map(({ name, price }) => ({ name, qty, price: price ?? 0 })),
  )
  const content = { payer: payerOf(demo.firm), items, discount: demo.discount ?? 0, due_date: addDays(kyivDay(at), 5) }
  return issueB2bInvoice(store, { shop_id: 1 }, content, at)
}

export const invoiceSeed: Seed = {
  name: 'invoices',
  version: 1,
  accounts: ['owner'],
  after: ['orders'],
  run: ({ store, ago }) => {
    for (const demo of INVOICES) {
      const invoice = issue(store, demo, ago(demo.daysAgo))
      const way = invoice.provider === 'b2b' ? 'hand' : 'card'
      if (demo.fate === 'paid')
        receivePayment(store, { invoice, amount: invoice.amount, way }, ago(demo.daysAgo - 0.02))
      else store.invoice.put({ ...invoice, is_canceled: demo.fate === 'canceled', is_opened: demo.fate === 'opened' })
    }
  },
}

/** The operator's shop takes cards and has no requisites: this order is where it is asked for them. */
export const unpaidOrderSeed: Seed = {
  name: 'unpaid order',
  version: 1,
  accounts: ['operator'],
  run: ({ store, ago }) => {
    const buyer = { client_first_name: 'Марта', client_last_name: 'Іваненко', phone: '+380677730415' }
    const payment = { payment_option_name: 'Оплата на рахунок', payment_status: 'unpaid' as const }
    const lines = [{ name: 'Плед вʼязаний 140×180, молочний', price: 1_520.5, quantity: 1 }]
    const order = { order_id: '371204586', marketplace: 'prom', shop_id: 1, status: 'pending', lines }
    arriveOrder(store, { ...order, ...buyer, ...payment }, ago(0.05))
  },
}
