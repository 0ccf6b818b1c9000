import { isoToDmy } from '@/core/time'
import { DOCUMENT_KINDS, type DocumentKind, documentKind, type ProductionDocumentRecord } from './documents'

/** The apostrophe stays: surnames have one. */
const escapeDocHtml = (value: unknown): string =>
  String(value ?? '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;')

const sums = new Intl.NumberFormat('uk-UA', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const quantities = new Intl.NumberFormat('uk-UA', { maximumFractionDigits: 3 })
const formatUahDoc = (amount: number | null | undefined) =>
  `${sums.format(Number(amount) || 0).replace(/[\u00a0\u202f]/g, ' ')} грн`

interface KindTexts {
  seller: string
  buyer: string
  signatures: readonly string[]
}
const TEXTS: Readonly<Record<DocumentKind, KindTexts>> = {
  invoice: { seller: 'Постачальник (одержувач коштів)', buyer: 'Платник', signatures: ['Керівник / ФОП'] },
  waybill: { seller: 'Постачальник', buyer: 'Одержувач', signatures: ['Відпустив(ла)', 'Отримав(ла)'] },
  act: { seller: 'Виконавець', buyer: 'Замовник', signatures: ['Виконавець', 'Замовник'] },
}

const STYLE = `*{box-sizing:border-box}
body{margin:0;padding:24px 28px;color:#111;font:13px/1.4 "DejaVu Sans",Arial,sans-serif}
h1{margin:0 0 2px;font-size:18px}
.date{margin-bottom:16px;color:#555}
.parties{display:flex;gap:24px;margin-bottom:16px}
.parties>div{flex:1;min-width:0}
.party{margin-bottom:3px;color:#777;font-size:11px;letter-spacing:.04em;text-transform:uppercase}
table{width:calc(100% - 1px);margin:8px 0;border-collapse:collapse}
tr{break-inside:avoid}
th,td{padding:6px 8px;border:1px solid #999}
th{background:#f2f2f2;font-size:11px;letter-spacing:.03em;text-transform:uppercase}
.c{text-align:center}
.r{text-align:right;white-space:nowrap}
.totals{margin-top:10px;text-align:right}
.grand{font-size:16px;font-weight:bold}
.words{margin-top:8px;font-style:italic}
.clause{margin:10px 0;font-size:12px}
.note{margin-top:10px;color:#555}
.signatures{display:flex;gap:40px;margin-top:36px}
@page{margin:14mm}
@media print{body{padding:0}}`

interface Party {
  heading: string
  name?: string | null
  code?: string | null
  iban?: string | null
  address?: string | null
}
function partyHtml({ heading, name, code, iban, address }: Party): string {
  const lines = [
    code && `код ЄДРПОУ/ІПН: ${escapeDocHtml(code)}`,
    iban && `р/р: ${escapeDocHtml(iban)}`,
    escapeDocHtml(address),
  ]
  return `<div><div class="party">${heading}</div><b>${escapeDocHtml(name) || '—'}</b>${lines
    .filter(Boolean)
    .map((line) => `<div>${line}</div>`)
    .join('')}</div>`
}

/**
 * The printed page of a document. It holds `<body>` and `</body>` once each, and every style in its head:
 * `printDocuments` joins pages by that.
 */
export function renderDocumentHtml(document: ProductionDocumentRecord): string {
  const kind = documentKind(document.doc_type)
  const { seller, buyer, signatures } = TEXTS[kind]
  const title = escapeDocHtml(DOCUMENT_KINDS[kind].title)
  const number = escapeDocHtml(document.number)
  const items = document.items ?? []
  const total = formatUahDoc(document.total)
  const rows = items.map(
    (line, index) =>
      `<tr><td class="c">${index + 1}</td><td>${escapeDocHtml(line.name)}</td><td class="c">${quantities.format(Number(line.qty) || 0)}</td><td class="c">${escapeDocHtml(line.unit)}</td><td class="r">${formatUahDoc(line.price)}</td><td class="r">${formatUahDoc(line.sum)}</td></tr>`,
  )
  const subtotal = formatUahDoc(document.subtotal)
  const totals = [
    document.vat && `<div>Без ПДВ: ${subtotal}</div>`,
    document.vat && `<div>ПДВ ${escapeDocHtml(document.vat_percent)}%: ${formatUahDoc(document.vat)}</div>`,
    document.discount && `<div>Сума товарів: ${subtotal}</div>`,
    document.discount && `<div>Знижка: ${formatUahDoc(document.discount)}</div>`,
    `<div class="grand">Усього до сплати: ${total}</div>`,
    document.vat_note && `<div>${escapeDocHtml(document.vat_note)}</div>`,
  ]
  return `<!doctype html><html lang="uk"><head><meta charset="utf-8"><title>${title} №${number}</title><style>
${STYLE}
</style></head><body><h1>${title} № ${number}</h1>
<div class="date">від ${escapeDocHtml(isoToDmy(document.doc_date))}</div>
<div class="parties">${partyHtml({
    heading: seller,
    name: document.seller?.name,
    code: document.seller?.edrpou,
    iban: document.seller?.iban,
    address: document.seller?.address,
  })}${partyHtml({
    heading: buyer,
    name: document.buyer_name,
    code: document.buyer_edrpou,
    address: document.buyer_address,
  })}</div>
<table><thead><tr><th style="width:32px">№</th><th>Найменування</th><th style="width:60px">К-сть</th><th style="width:48px">Од.</th><th style="width:90px">Ціна</th><th style="width:100px">Сума</th></tr></thead><tbody>${rows.join('')}</tbody></table>
<div class="totals">${totals.filter(Boolean).join('')}</div>
<div class="words">Усього найменувань ${items.length}, на суму ${total}</div>
<div class="words">Сума прописом: ${escapeDocHtml(document.total_words)}</div>
${kind === 'act' ? '<p class="clause">Сторони підтверджують, що роботи (послуги) виконані повністю та в строк, Замовник претензій не має.</p>' : ''}${document.note ? `<div class="note">${escapeDocHtml(document.note)}</div>` : ''}
<div class="signatures">${signatures.map((place) => `<div>${place} ${'_'.repeat(16)}</div>`).join('')}</div>
</body></html>`
}

/** Opens the browser's print dialog for a document, or for a page that is ready. */
export function printHtml(document: ProductionDocumentRecord, html?: string): void
export function printHtml(document: null, html: string): void
export function printHtml(record: ProductionDocumentRecord | null, html = record ? renderDocumentHtml(record) : '') {
  const frame = document.createElement('iframe')
  frame.ariaHidden = 'true'
  frame.tabIndex = -1
  frame.style.cssText = 'position:fixed;right:0;bottom:0;width:0;height:0;border:0'
  document.body.append(frame)
  const page = frame.contentDocument
  if (!page) return frame.remove()
  page.open()
  page.write(html)
  page.close()
  const print = () => {
    try {
      frame.contentWindow?.focus()
      frame.contentWindow?.print()
    } catch {}
    setTimeout(() => frame.remove(), 1000)
  }
  if (page.readyState === 'complete') setTimeout(print, 250)
  else frame.addEventListener('load', () => setTimeout(print, 250), { once: true })
}

const BREAK = '<div style="page-break-after:always;break-after:page">'
/** Several documents as one print job, each on a sheet of its own. */
export function printDocuments(documents: readonly ProductionDocumentRecord[]) {
  const pages = documents.map(renderDocumentHtml)
  const [first] = pages
  if (!first) return
  const head = first.slice(0, first.indexOf('<body>'))
  const bodies = pages.map((page) => page.slice(page.indexOf('<body>') + 6, page.lastIndexOf('</body>')))
  const last = bodies.length - 1
  const joined = bodies.map((body, index) => (index < last ? `${BREAK}${body}</div>` : body)).join('')
  printHtml(null, `${head}<body>${joined}</body></html>`)
}
