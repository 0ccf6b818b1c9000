import { escapeHtml, formatUah } from '@/core/format'
import type { InvoiceStatus } from '@/payments/invoice'
import { redirect } from '../core/answers'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type PublicCall, route } from '../core/route'
import { servicePage } from '../core/servicePage'
import { shopOf } from '../shops/shopFacts'
import { receivePayment } from './incomingMoney'
import { ACQUIRERS, acquiringPath, type InvoiceFacts, invoiceStatus, isAwaited } from './invoiceFacts'

const OUTCOMES: Partial<Record<InvoiceStatus, [title: string, text: string]>> = {
  paid: ['Оплачено', 'Продавець отримав оплату. Платити ще раз не потрібно.'],
  expired: ['Термін оплати минув', 'Попросіть у продавця нове посилання.'],
  canceled: ['Рахунок скасовано', 'За ним уже не можна заплатити.'],
}
const CHOICES = `<form method="post"><button name="outcome" value="pay"><b>Оплатити</b><small>Картка •••• 4242</small></button>
<button name="outcome" value="decline"><b>Відхилити платіж</b><small>Так, ніби на картці забракло коштів</small></button></form>`
const DECLINED = '<p role="alert"><b>Банк відхилив платіж.</b> Гроші не списано, можна спробувати ще раз.</p>'

function askedInvoice(call: Pick<PublicCall, 'openCode' | 'params'>) {
  const opened = call.openCode('acquiring', call.params.code)
  const invoice = opened?.store.invoice.get(opened.target)
  return opened && invoice ? { store: opened.store, invoice } : null
}
const unknownInvoice = () => servicePage('Рахунок не знайдено', '<p>Попросіть у продавця нове посилання.</p>')

function invoicePage(store: Store, invoice: InvoiceFacts, status: InvoiceStatus, isDeclined: boolean) {
  const { provider, number, amount, description, back_to } = invoice
  const shop = shopOf(store, invoice.shop_id)
  const [title = 'Оплата карткою', outcome] = OUTCOMES[status] ?? []
  return servicePage(
    title,
    `<p class="quiet">Ця сторінка стоїть на місці сторінки ${provider === 'b2b' ? 'банку' : ACQUIRERS[provider]}: справжні гроші тут не ходять.</p>
<article><header><b>${escapeHtml(shop?.legal_name ?? shop?.name)}</b><span class="to" style="flex:none">${escapeHtml(number)}</span></header>
<h1>${formatUah(amount, { digits: 'cents' })}</h1><p class="to">${escapeHtml(description)}</p></article>
${outcome ? `<p>${outcome}</p>` : (isDeclined ? DECLINED : '') + CHOICES}
${back_to ? `<p><a class="go" href="${escapeHtml(back_to)}">Повернутися до магазину</a></p>` : ''}`,
  )
}

/** The acquirer's own page takes the buyer's card; here a page of this service stands in its place. */
export default [
  route('GET /api/acquiring/:code', { right: 'public', query: { declined: field.flag().optional() } }, (call) => {
    const { store, invoice } = askedInvoice(call) ?? {}
    if (!store || !invoice) return unknownInvoice()
    if (!invoice.is_opened) store.invoice.put({ ...invoice, is_opened: true })
    return invoicePage(store, invoice, invoiceStatus(store, invoice, call.at), call.query.declined === true)
  }),
  route(
    'POST /api/acquiring/:code',
    { right: 'public', body: { outcome: field.oneOf(['pay', 'decline']) } },
    (call) => {
      const { store, invoice } = askedInvoice(call) ?? {}
      if (!store || !invoice) return unknownInvoice()
      if (call.body.outcome === 'decline') return redirect(`${acquiringPath(invoice)}?declined=true`)
      if (isAwaited(invoiceStatus(store, invoice, call.at)))
        receivePayment(store, { invoice, amount: invoice.amount, way: 'card' }, call.at)
      return redirect(acquiringPath(invoice))
    },
  ),
]
