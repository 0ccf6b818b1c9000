import { bothEnds } from '@/core/bothEnds'
import { decimalComma, escapeHtml, formatOwnSum, formatUah, toHundredths } from '@/core/format'
import { safePictureSrc } from '@/core/safeLink'
import { ownSku } from '@/stock/stock'
import { SHEET_NUMBERS } from '@/ui_kit/print'
import {
  carrierByTtn,
  orderNotesFor,
  type PickItemRecord,
  type PickLineRecord,
  type PickListRecord,
  type PickOrderRecord,
  type PickView,
  packingNotes,
  pickOrderNo,
  ttnWithCarrier,
} from '../pickList'
import { pickedParcels } from '../pickParcels'

/** Escaped like every text: what is said to be a number comes from outside too. */
const units = (quantity: number) => escapeHtml(decimalComma(quantity))
const timeStamp = () => new Date().toLocaleString('uk-UA')
const withoutCost = ({ cost_missing }: PickListRecord) =>
  cost_missing ? ` <small>(без закупівлі: ${cost_missing})</small>` : ''

/** Writes a page into a window of its own, which then prints itself. False: the browser refused the window. */
function printPage(width: number, height: number, page: () => string): boolean {
  const opened = window.open('', '_blank', `width=${width},height=${height}`)
  if (!opened) return false
  opened.document.write(page())
  opened.document.close()
  return true
}
const pageOf = (title: string, css: string, body: string) =>
  `<!doctype html><html lang="uk"><head><meta charset="utf-8"><title>${title}</title><style>
*{box-sizing:border-box}
body{margin:0;color:#000;background:#fff;font-family:Arial,Helvetica,sans-serif;-webkit-print-color-adjust:exact;print-color-adjust:exact}
table{width:100%;border-collapse:collapse}
${css}
</style></head><body>${body}<script>onload=()=>setTimeout(()=>print(),350)</script></body></html>`

// The list -----------------------------------------------------------------------------------------------------------

interface ListOptions {
  photos?: boolean
  view?: PickView
  costs?: boolean
}
export const printPickList = (list: PickListRecord, options: ListOptions = {}): boolean =>
  printPage(820, 900, () => pickListPage(list, options))

const LIST_CSS = `@page{size:A4 portrait;margin:10mm;${SHEET_NUMBERS}}
body{font-size:12px;line-height:1.35}
h1{margin:0 0 2px;font-size:18px}
.about{margin:0 0 12px;color:#555}
td,th{padding:5px 6px;border-bottom:1px solid #ccc;text-align:left;vertical-align:middle;overflow-wrap:anywhere}
th{border-bottom:1.5px solid #000;font-size:10px;color:#555;white-space:nowrap}
tr,section{break-inside:avoid}
.tick{width:25px;padding-left:0}
.tick i,header i{display:block;flex:none;width:13px;height:13px;border:1px solid #000}
.no{width:28px;color:#555}
.photo{width:50px}
.photo img{display:block;width:38px;height:38px;object-fit:contain}
.sku{width:120px}
.sku,.ttns{font-family:Menlo,Consolas,monospace;font-size:10.5px}
.ttns{margin-top:2px;color:#555}
.ttns span{display:inline-block}
.qty{width:58px;font-size:15px;font-weight:bold;text-align:right}
.money{width:82px;text-align:right;white-space:nowrap}
.note{width:fit-content;margin-top:4px;padding:3px 7px;border:1px solid #d9a93a;border-radius:4px;background:#fff8dc;font-size:12px;white-space:pre-wrap;overflow-wrap:anywhere}
th.qty{font-size:10px}
section{margin:0 0 14px;padding-top:8px;border-top:1.5px solid #000}
header{display:flex;align-items:center;gap:12px;color:#555}
header strong{color:#000;font:bold 16px Menlo,Consolas,monospace;white-space:nowrap}
header b{color:#000}
section tr:last-child td{border-bottom:0}
thead td{padding:0}
.total td{border-bottom:0;font-size:14px;font-weight:bold;text-align:right}
.total small{font-size:12px;font-weight:normal;color:#555}`

export function pickListPage(list: PickListRecord, options: ListOptions): string {
  const { photos = true, view = 'items' } = options
  const costs = Boolean(options.costs) && list.cost_total !== undefined
  const carriers = carrierByTtn(list)
  const money = (sum: number | null | undefined) => `<td class="money">${formatOwnSum(sum)}</td>`
  const note = (text: string) => `<div class="note">${escapeHtml(text)}</div>`
  const picture = (address: string) => {
    const src = safePictureSrc(address)
    return `<td class="photo">${src ? `<img src="${escapeHtml(src)}" alt="">` : ''}</td>`
  }
  const cells = (line: PickLineRecord, more = '') =>
    `${photos ? picture(line.image) : ''}<td>${escapeHtml(line.name)}${more}</td><td class="sku">${escapeHtml(ownSku(line.sku))}</td><td class="qty">${units(line.qty)}</td>${costs ? money(line.cost) + money(line.cost_sum) : ''}`

  const itemRow = (item: PickItemRecord, index: number) => {
    const numbers = item.ttns.map((ttn) => `<span>${escapeHtml(ttnWithCarrier(ttn, carriers))}</span>`).join(', ')
    const more = `${numbers && `<div class="ttns">ТТН: ${numbers}</div>`}${orderNotesFor(item, list).map(note).join('')}`
    return `<tr><td class="tick"><i></i></td><td class="no">${index + 1}</td>${cells(item, more)}</tr>`
  }
  const orderBlock = (order: PickOrderRecord) => {
    const no = `Замовлення ${escapeHtml(pickOrderNo(order))}${order.local_no ? ` (#${escapeHtml(order.id)})` : ''}`
    const about = `${order.carrier && `<b>${escapeHtml(order.carrier)}</b> · `}${no} · ${escapeHtml(order.mkt_label)} · одиниць: ${units(order.qty)}`
    const rows = order.items.map((line) => `<tr><td class="tick"><i></i></td>${cells(line)}</tr>`)
    const head = `<header><i></i><strong>${escapeHtml(order.ttn || 'ТТН ще немає')}</strong><span>${about}</span></header>${packingNotes(order).map(note).join('')}`
    // A table's head is there on each sheet that the parcel takes.
    return `<section><table><thead><tr><td colspan="${4 + Number(photos) + 2 * Number(costs)}">${head}</td></tr></thead><tbody>${rows.join('')}</tbody></table></section>`
  }
  const total = (columns: number) =>
    costs
      ? `<tr class="total"><td colspan="${columns}">Разом${withoutCost(list)}</td><td colspan="2">${formatUah(list.cost_total, { unit: 'грн' })}</td></tr>`
      : ''

  const heads = ['№', ...(photos ? ['Фото'] : []), 'Товар', 'Артикул']
  const body =
    view === 'items'
      ? `<table><thead><tr><th class="tick"></th>${heads.map((head) => `<th>${head}</th>`).join('')}<th class="qty">К-сть</th>${costs ? '<th class="money">Закупівля</th><th class="money">Сума</th>' : ''}</tr></thead><tbody>${list.items.map(itemRow).join('')}${total(photos ? 6 : 5)}</tbody></table>`
      : `${pickedParcels(list).map(orderBlock).join('')}${costs ? `<table>${total(photos ? 5 : 4)}</table>` : ''}`
  const about = `${timeStamp()} · замовлень: ${list.orders} · товарів: ${list.items.length} · усього одиниць: ${units(list.total_qty)}`
  return pageOf('Список для комірника', LIST_CSS, `<h1>Список для комірника</h1><p class="about">${about}</p>${body}`)
}

// Invoices, two to a page --------------------------------------------------------------------------------------------

/** Rows for goods on one invoice. */
const PICK_INVOICE_ROWS = 30

export const printPickInvoices = (list: PickListRecord, options: { costs?: boolean } = {}): boolean =>
  printPage(1100, 800, () => pickInvoicesPage(list, options))

const INVOICE_CSS = `@page{size:A4 landscape;margin:8mm;${SHEET_NUMBERS}}
body{font-size:10.5px;line-height:1}
.about{display:flex;justify-content:space-between;margin-bottom:6px;color:#555}
h1{margin:0 0 6px;font-size:14px;text-align:center}
main{break-after:page}
main:last-of-type{break-after:auto}
.two{display:grid;grid-template-columns:1fr 1fr;gap:8px}
table{table-layout:fixed;border:2px solid #000}
td,th{height:14px;padding:0 4px;border:1px solid #000;overflow:hidden;text-align:right;text-overflow:ellipsis;white-space:nowrap}
th{text-align:center}
th[colspan]{height:18px;font-size:12px}
td:nth-child(1){text-align:left}
td:nth-child(2){text-align:center}
td div{display:flex;align-items:baseline;gap:4px}
td span{overflow:hidden;text-overflow:ellipsis}
td small{flex:none;max-width:50%;overflow:hidden;color:#666;font-size:9px;text-overflow:ellipsis}
.sum td{border-top:2px solid #000;font-weight:bold}
.all{margin:8px 0 0;font-size:13px;text-align:right}
.all small{font-size:10.5px;font-weight:normal}`

export function pickInvoicesPage(list: PickListRecord, options: { costs?: boolean }): string {
  const costs = options.costs !== false && list.cost_total !== undefined
  const money = (sum: number | null | undefined) =>
    costs && sum !== null && sum !== undefined ? decimalComma(toHundredths(sum)) : ''
  const row = (item: PickItemRecord) =>
    `<tr><td><div><span>${escapeHtml(bothEnds(item.name, 48))}</span>${ownSku(item.sku) && ` <small>${escapeHtml(item.sku)}</small>`}</div></td><td>${units(item.qty)}</td><td>${money(item.cost)}</td><td>${money(item.cost_sum)}</td></tr>`
  const empty = '<tr><td></td><td></td><td></td><td></td></tr>'

  const runs: string[] = []
  for (let from = 0; from === 0 || from < list.items.length; from += PICK_INVOICE_ROWS) {
    const run = list.items.slice(from, from + PICK_INVOICE_ROWS)
    const sum = run.reduce((all, { cost_sum }) => all + (cost_sum ?? 0), 0)
    runs.push(`<table><colgroup><col><col width="46"><col width="60"><col width="66"></colgroup>
<tr><th colspan="4">Накладна №${runs.length + 1}</th></tr>
<tr><th>Назва товару</th><th>К-сть</th><th>${costs ? 'Ціна' : ''}</th><th>${costs ? 'Сума' : ''}</th></tr>
${run.map(row).join('')}${empty.repeat(PICK_INVOICE_ROWS - run.length)}
<tr class="sum"><td></td><td></td><td></td><td>${money(sum)}</td></tr></table>`)
  }
  const pages: string[] = []
  for (let at = 0; at < runs.length; at += 2) {
    const title = at + 1 < runs.length ? `Накладні №${at + 1} і №${at + 2}` : `Накладна №${at + 1}`
    const isLast = at + 2 >= runs.length
    const all =
      isLast && costs
        ? `<p class="all"><b>Разом за список: ${decimalComma(toHundredths(list.cost_total ?? 0))} грн</b>${withoutCost(list)}</p>`
        : ''
    pages.push(`<main><h1>${title}</h1><div class="two">${runs.slice(at, at + 2).join('')}</div>${all}</main>`)
  }
  const about = `<div class="about"><span>${timeStamp()}</span><span>замовлень: ${list.orders} · товарів: ${list.items.length} · одиниць: ${units(list.total_qty)}</span></div>`
  return pageOf('Накладна для комірника', INVOICE_CSS, about + pages.join(''))
}
