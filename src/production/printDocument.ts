/*
 * Turns a document record into a printable HTML page. `documentTexts` supplies the finished
 * wording, `bodyHtml` puts it into markup, and `pageOf` wraps that with the style and a file name.
 * One document goes through `renderDocumentHtml`, while `printDocuments` joins several bodies into
 * one page and gives each its own named sheet, so that each keeps its own foot.
 */
import { pageHtml, printPage, SHEET_NUMBERS } from '@/ui_kit/print'
import type { ProductionDocumentRecord } from './documents'
import { DOCUMENT_COLUMNS, documentTexts, type PartyTexts } from './documentTexts'

/** The apostrophe stays: surnames have one. */
const escapeDocHtml = (value: unknown): string =>
  String(value ?? '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;')

/**
 * The last table row may not be parted from what follows it, and `.end` may not be split, so
 * totals and signatures don't land on a sheet without a single row of goods. Rules added after
 * this text win over equal ones in it, which is why callers append theirs.
 */
const STYLE = `*{box-sizing:border-box}
body{margin:0;padding:24px 28px;color:#111;font:13px/1.4 "DejaVu Sans",Arial,sans-serif;overflow-wrap:break-word}
h1{margin:0 0 2px;font-size:18px}
.date{margin-bottom:16px;color:#555}
.parties{display:flex;gap:24px;margin-bottom:16px}
.parties>div{flex:1;min-width:0}
.party{margin-bottom:3px;color:#777;font-size:11px;letter-spacing:.04em;text-transform:uppercase}
table{width:calc(100% - 1px);margin:8px 0;border-collapse:collapse}
tr{break-inside:avoid}
tbody tr:last-child{break-after:avoid}
th,td{padding:6px 8px;border:1px solid #999}
td:nth-child(2){overflow-wrap:anywhere}
th{background:#f2f2f2;font-size:11px;letter-spacing:.03em;text-transform:uppercase}
.c{text-align:center}
.r{text-align:right;white-space:nowrap}
.totals{margin-top:10px;text-align:right}
.grand{font-size:16px;font-weight:bold}
.words{margin-top:8px;font-style:italic}
.clause{margin:10px 0;font-size:12px}
.note{margin-top:10px;color:#555}
.signatures{display:flex;gap:40px;margin-top:36px}
section+section{page-break-before:always;break-before:page}
.end{break-inside:avoid}
@page{margin:14mm;@top-left{content:""}@bottom-right{content:""}}
@media print{body{padding:0}}`

/**
 * The text is escaped here, so callers pass it raw: escaping it before would print `&amp;` as
 * words. `look` goes in as it is and has to be a plain class name.
 */
const div = (text: string, look?: string) => `<div${look ? ` class="${look}"` : ''}>${escapeDocHtml(text)}</div>`

const partyHtml = ({ heading, name, lines }: PartyTexts) =>
  `<div>${div(heading, 'party')}<b>${escapeDocHtml(name)}</b>${lines.map((line) => div(line)).join('')}</div>`

/**
 * Goes by place: the six entries must keep the order and number of the cells in a row. A seventh
 * cell would find no entry and write `undefined` into its tag.
 */
const CELL_LOOKS = [' class="c"', '', ' class="c"', ' class="c"', ' class="r"', ' class="r"']
const rowHtml = (cells: readonly string[]) =>
  `<tr>${cells.map((cell, place) => `<td${CELL_LOOKS[place]}>${escapeDocHtml(cell)}</td>`).join('')}</tr>`

/**
 * Built once, when the module loads. A column without a width gets no style and shares the room
 * that the others leave.
 */
const headHtml = DOCUMENT_COLUMNS.map(
  ({ title, width }) => `<th${width ? ` style="width:${width}px"` : ''}>${title}</th>`,
).join('')

/**
 * Totals, words, clause, note and signatures share the `.end` block, on which the page breaks in
 * `STYLE` rely. An empty clause or note leaves no element behind.
 */
function bodyHtml(document: ProductionDocumentRecord): string {
  const texts = documentTexts(document)
  return `<h1>${escapeDocHtml(texts.heading)}</h1>
${div(texts.date, 'date')}
<div class="parties">${texts.parties.map(partyHtml).join('')}</div>
<table><thead><tr>${headHtml}</tr></thead><tbody>${texts.rows.map(rowHtml).join('')}</tbody></table>
<div class="end"><div class="totals">${texts.totals.map(({ text, isGrand }) => div(text, isGrand ? 'grand' : undefined)).join('')}</div>
${texts.inWords.map((line) => div(line, 'words')).join('\n')}
${texts.clause ? `<p class="clause">${texts.clause}</p>` : ''}${texts.note ? div(texts.note, 'note') : ''}
<div class="signatures">${texts.signatures.map((place) => div(place)).join('')}</div></div>`
}

/** The browser offers its title as the name of a saved file. */
const pageOf = (document: ProductionDocumentRecord, body: string, style = STYLE) =>
  pageHtml({ title: documentTexts(document).fileName, style, body })

/** At the foot of each sheet: once they get apart, a further one would belong to no document. */
function footOf(document: ProductionDocumentRecord) {
  // Writes each sign outside the list as a CSS escape, since a quote would end the string and `<`
  // could end the style element: `"` becomes `\22 `. The space closes the escape, or a digit after
  // it would be read as part of the code.
  const name = documentTexts(document).heading.replace(
    /[^\p{L}\p{N} №().-]/gu,
    (sign) => `\\${sign.codePointAt(0)?.toString(16)} `,
  )
  return `@bottom-left{content:"${name}";font:11px Arial,sans-serif}`
}

export const renderDocumentHtml = (document: ProductionDocumentRecord) =>
  pageOf(document, bodyHtml(document), `${STYLE}@page{${SHEET_NUMBERS}${footOf(document)}}`)
export const printHtml = (document: ProductionDocumentRecord) => printPage(renderDocumentHtml(document))

/** Several documents as one print job, each on a sheet of its own. */
export function printDocuments(documents: readonly ProductionDocumentRecord[]) {
  // For an empty list `first` is undefined and nothing is printed.
  const [first] = documents
  const sheets = documents.map((document, place) => `<section style="page:d${place}">${bodyHtml(document)}</section>`)
  const feet = documents.map((document, place) => `@page d${place}{${footOf(document)}}`)
  // The whole job can have just one file name, so it takes that of the first document.
  // `SHEET_NUMBERS` is left out here.
  if (first) printPage(pageOf(first, sheets.join(''), STYLE + feet.join('')))
}
