import { at } from '@/core/api/contract'
import { readOnce } from '@/core/api/requests'
import { escapeHtml, formatRate, formatUah } from '@/core/format'
import { parseServerDate } from '@/core/time'
import { ownSku } from '@/stock/stock'
import { barcodePngDataUrl } from '@/ui_kit/barcodeLabels'
import { pageHtml } from '@/ui_kit/print'
import { buyerName, type OrderDetail } from '../order'
import { priceChange } from '../priceChange'

const MARGIN_MM = 4
const STYLE = `@page{margin:${MARGIN_MM}mm}
body{width:72mm;margin:0 auto;color:#000;font:12px/1.4 Arial,Helvetica,sans-serif}
img{display:block;max-width:100%;height:46px;margin:0 auto 4px}
hr{margin:8px 0;border:0;border-top:1px dashed #000}
.no{font-size:15px;font-weight:bold;text-align:center}
.gap{margin-top:4px}
.ttn{margin:6px 0 4px}
.line{display:flex;justify-content:space-between;gap:8px;margin-top:5px;font-weight:bold}
.line span:last-child{white-space:nowrap}
.price{color:#666;font-size:11px}
.total{font-size:16px;font-weight:bold}
.small{margin-top:10px;color:#666;font-size:10px;text-align:center}`

/** To the kopeck, also where the screens show whole hryvnias: the buyer adds it up. */
const money = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'exact' })

/** `pictures`: the barcodes of the number and of the waybill, where they could be drawn. */
export function receiptHtml(order: OrderDetail, pictures: readonly (string | null)[] = []): string {
  const number = String(order.order_id || order.id)
  const date = parseServerDate(order.date_created)?.toLocaleString('uk-UA', { timeZone: 'Europe/Kyiv' }) ?? ''
  const picture = (index: number) => (pictures[index] ? `<img src="${pictures[index]}" alt="">` : '')
  const lines = order.items.map(
    ({ sku, name, price, quantity, total }, index) =>
      `<div class="line"><span>${index + 1}. ${ownSku(sku) && `${escapeHtml(sku)}. `}${escapeHtml(name)}</span><span>${money(total)}</span></div><div class="price">${formatRate(price)} x ${escapeHtml(quantity)}</div>`,
  )
  const total = order.amount_total || 0
  const goods = order.items.reduce((sum, item) => sum + item.total, 0)
  const change = total > 0 && priceChange(goods, total, order.delivery_cost)
  const body = `${picture(0)}<div class="no">№ ${escapeHtml(number)}</div>
<hr>
<div>Дата: ${escapeHtml(date)}</div>
<div>Покупець: ${escapeHtml([buyerName(order), order.phone].filter(Boolean).join(' '))}</div>
<div class="gap">Доставка: ${escapeHtml(order.delivery_address || '—')}</div>
${order.shop_name ? `<div>Продавець: ${escapeHtml(order.shop_name)}</div>` : ''}
${order.ttn ? `<div class="ttn">ТТН: ${escapeHtml(order.ttn)}</div>${picture(1)}` : ''}
<hr>
${lines.join('')}
<hr>
${change ? `<div class="line"><span>${change.label}</span><span>${money(change.sum)}</span></div>` : ''}
<div class="total">Підсумок: ${money(total)}</div>
<div class="small">Товарний чек — не є фіскальним документом. Фіскальний чек видається окремо.</div>`
  return pageHtml({ title: `Товарний чек №${number}`, style: STYLE, body })
}

const MM_PER_PX = 25.4 / 96
/** CSS knows no page of automatic height: on a roll it is that of the text, and a little, or the end goes to a second one. */
function fitPage({ head, body }: Document) {
  const height = Math.ceil(body.offsetHeight * MM_PER_PX) + 2 * MARGIN_MM + 1
  head.insertAdjacentHTML('beforeend', `<style>@page{size:80mm ${height}mm}</style>`)
}

/** As on the sales waybill: that keeps who has sold it, whoever the ФОП is by now. A cancelled order has none. */
async function sellerOf({ id, marketplace, shop_name }: OrderDetail) {
  const { seller } = await readOnce(at('/api/orders/:id/waybill', { id, marketplace })).catch(() => ({ seller: null }))
  return seller?.name || shop_name
}

/** The sales receipt ("Товарний чек") for a roll of 80 mm. It is no fiscal document. */
export async function printSalesReceipt(order: OrderDetail) {
  const opened = window.open('', '_blank', 'width=420,height=700')
  if (!opened) return window.alert('Дозволь спливаючі вікна для друку товарного чека')
  const codes = [String(order.order_id || order.id), order.ttn]
  const [shop_name, pictures] = await Promise.all([sellerOf(order), Promise.all(codes.map(barcodePngDataUrl))])
  if (opened.closed) return
  opened.document.write(receiptHtml({ ...order, shop_name }, pictures))
  opened.document.close()
  setTimeout(() => {
    try {
      fitPage(opened.document)
      opened.print()
    } catch {}
  }, 250)
}
