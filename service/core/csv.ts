type Cell = string | number | boolean | null | undefined

/**
 * A table as spreadsheets open it by a double click: with semicolons, Ukrainian decimals and a mark that it is UTF-8.
 * A text that a spreadsheet would run as a formula gets an apostrophe.
 */
export function csv(rows: readonly Record<string, Cell>[], titles = Object.keys(rows[0] ?? {})): string {
  const lines = rows.map((row) => titles.map((title) => cell(row[title])))
  return `\uFEFF${[titles.map(cell), ...lines].map((line) => line.join(';')).join('\r\n')}\r\n`
}
/** Numbers of waybills, phones, articles: as a figure or a day they would lose their zero, their last digits or all sense. */
const IS_CODE = /^(0\d+|\+\d+|\d{12,}|\d+e\d+|\d{1,4}([-./]\d{1,4}){1,2})$/i
const IS_DAY = /^(\d{4}-\d\d-\d\d|\d\d\.\d\d\.\d{4})$/
function cell(value: Cell): string {
  if (typeof value === 'number') return String(value).replace('.', ',')
  let text = String(value ?? '')
  if (IS_CODE.test(text) && !IS_DAY.test(text)) return `="${text}"`
  if (/^[=+\-@\t\r]/.test(text) && !/^[+-]?[\d\s()]+$/.test(text)) text = `'${text}`
  return /[";\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}
