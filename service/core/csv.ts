type Cell = string | number | boolean | null | undefined

/**
 * A table as spreadsheets open it by a double click: with semicolons, Ukrainian decimals and a mark that it is UTF-8.
 * A text that a spreadsheet would run as a formula gets an apostrophe.
 */
export function csv(rows: readonly Record<string, Cell>[], titles = Object.keys(rows[0] ?? {})): string {
  const lines = rows.map((row) => titles.map((title) => cell(row[title])))
  return `\uFEFF${[titles.map(cell), ...lines].map((line) => line.join(';')).join('\r\n')}\r\n`
}
function cell(value: Cell): string {
  if (typeof value === 'number') return String(value).replace('.', ',')
  let text = String(value ?? '')
  // A number of a waybill, a phone or an article: as a figure it would lose its zero, or its last digits.
  if (/^(0\d+|\+\d+|\d{12,})$/.test(text)) return `="${text}"`
  if (/^[=+\-@\t\r]/.test(text) && !/^[+-]?[\d\s()]+$/.test(text)) text = `'${text}`
  return /[";\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}
