import { toString as drawQr } from 'qrcode'
import { escapeHtml } from '@/core/format'
import { writeNumber } from '@/core/numbers'
import { priceChange } from '@/orders/priceChange'
import { lineTotal, totalOf } from '../orders/orderFacts'
import type { Issuer } from '../shops/shopFacts'
import { formName, type ReceiptFacts, type ReceiptKind } from './receiptFacts'

const TITLES: Record<ReceiptKind, string> = {
  sale: 'ФІСКАЛЬНИЙ ЧЕК',
  prepay: 'ФІСКАЛЬНИЙ ЧЕК · ПЕРЕДОПЛАТА',
  rest: 'ФІСКАЛЬНИЙ ЧЕК · ПІСЛЯПЛАТА',
  return: 'ВИДАТКОВИЙ ЧЕК · ПОВЕРНЕННЯ',
}
const PAID: Record<ReceiptKind, string> = {
  sale: 'СПЛАЧЕНО',
  prepay: 'ПЕРЕДОПЛАТА',
  rest: 'ЗАЛИШОК',
  return: 'ПОВЕРНУТО',
}
const PROVIDERS = { vchasno: 'Вчасно.Каса', checkbox: 'Checkbox' }
const money = (sum: number) => sum.toFixed(2).replace('.', ',')
const priceOfOne = (price: number) => writeNumber(price, 4, 2)

/** A receipt as the tax service shows it, on the paper roll of a register. */
export async function receiptPage(receipt: ReceiptFacts, issuer: Issuer, address: string): Promise<string> {
  const { id, kind, lines, total, paid, form, issued_at } = receipt
  const qr = await drawQr(address, { type: 'svg', margin: 0 })
  const row = (name: string, value: string, mark = '') => `<div${mark}><span>${name}</span><span>${value}</span></div>`
  const goods = lines.map(
    ({ name, price, quantity }) =>
      `<p>${escapeHtml(name)}</p>${row(`${String(quantity).replace('.', ',')} × ${priceOfOne(price)}`, money(lineTotal({ price, quantity })))}`,
  )
  const change = priceChange(totalOf(lines), total)
  const seller = [issuer.legal_name, issuer.legal_address, issuer.edrpou && `ІД ${issuer.edrpou}`]
  return `<!doctype html>
<html lang="uk"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><meta name="robots" content="noindex">
<title>Чек ${id}</title><style>
@page { margin: 3mm }
body { margin: 0; padding: 32px 12px; background: #e9e9ec; color: #111; font: 13px/1.45 ui-monospace, Menlo, Consolas, monospace }
main { width: 302px; margin: auto; padding: 24px 18px; background: #fff; box-shadow: 0 1px 2px #0002, 0 12px 32px -12px #0004 }
header, footer { text-align: center }
h1 { margin: 14px 0 0; font-size: 14px }
p { margin: 8px 0 0 }
header p { margin: 0 }
section { margin-top: 12px; padding-top: 10px; border-top: 1px dashed #999 }
section > p:first-child { margin-top: 0 }
section + section, footer { break-inside: avoid }
div { display: flex; justify-content: space-between; gap: 16px }
div span:last-child { text-align: right; white-space: nowrap }
.total { font-size: 17px; font-weight: bold }
svg { width: 132px; height: 132px; margin: 16px 0 8px }
button { display: block; width: 338px; max-width: 100%; height: 44px; margin: 16px auto 0; border: 0; border-radius: 10px; background: #4f46e5; color: #fff; font: 600 14px system-ui, sans-serif; cursor: pointer }
@media print { body { padding: 0; background: none } main { width: auto; max-width: 302px; padding: 0; box-shadow: none } button { display: none } }
</style></head><body><main>
<header>${seller
    .filter(Boolean)
    .map((line) => `<p>${escapeHtml(line)}</p>`)
    .join('')}</header>
<section>${goods.join('')}</section>
<section>${change ? row(change.label.toUpperCase(), `${change.sign}${money(change.sum)}`) : ''}${row('СУМА', `${money(total)} ГРН`, ' class="total"')}${row(PAID[kind], money(paid))}${row('ФОРМА ОПЛАТИ', escapeHtml(formName(form)).replace(' — ', '<br>'))}</section>
<section>${row('ЧЕК ФН', id)}${row('КАСА ФН', escapeHtml(issuer.vchasno_rro_fn ?? '4000000000'))}${row('ЧАС', new Date(issued_at).toLocaleString('uk-UA', { timeZone: 'Europe/Kyiv' }))}${row('РЕЖИМ', 'ОНЛАЙН')}</section>
<footer>${qr}<p>${escapeHtml(PROVIDERS[issuer.fiscal_provider ?? 'checkbox'])}</p><h1>${TITLES[kind]}</h1></footer>
</main><button type="button" onclick="print()">Друкувати</button></body></html>`
}
