import { file } from './answers'
import { refuse } from './refusal'

const MOST_ROWS = 50_000
/** A small workbook can unpack to gigabytes. */
const LARGEST_UNPACKED = 200 * 1024 * 1024
const UNREADABLE = 'Не вдалося прочитати файл: потрібна таблиця XLSX або CSV'

interface Read<Cell> {
  rows: Cell[][]
  /** The workbook's further sheets that hold tables too. */
  otherSheets: string[]
}
/** The rows of a workbook's sheet or of a CSV file, every cell as trimmed text; empty rows keep their place. */
export async function readSheetOf({ bytes }: { name?: string; bytes: Buffer }): Promise<Read<string>> {
  const isWorkbook = bytes.toString('latin1', 0, 2) === 'PK'
  const reading = isWorkbook ? workbookRows(bytes) : csvRows(bytes).then((rows) => ({ rows, otherSheets: [] }))
  const { rows, otherSheets } = await reading.catch(() => refuse(400, UNREADABLE))
  if (rows.length > MOST_ROWS) refuse(400, `У файлі забагато рядків: до ${MOST_ROWS}`)
  return { rows: rows.map((row) => row.map(cellText)), otherSheets }
}
export const readTable = async (file: { bytes: Buffer }) => (await readSheetOf(file)).rows

function cellText(cell: unknown): string {
  if (cell instanceof Date) return (cell.toJSON() ?? '').replace('T00:00:00.000Z', '')
  // Our own CSV files write an apostrophe before what a spreadsheet would run as a formula, and ="0123" for a number that
  // is a text.
  return (
    String(cell ?? '')
      .trim()
      .replace(/^'(?=[=+\-@])/, '')
      .replace(/^="([^"]*)"$/, '$1')
      // What a formula has not found: as an article it would make all such goods one.
      .replace(/^#(N\/A|Н\/Д|[\p{Lu}\d/'’]+[!?])$/u, '')
  )
}

async function workbookRows(bytes: Buffer): Promise<Read<unknown>> {
  const [{ unzipSync }, { default: readSheets }] = await Promise.all([import('fflate'), import('read-excel-file/node')])
  let unpacked = 0
  unzipSync(bytes, {
    filter: ({ originalSize }) => {
      unpacked += originalSize
      return false
    },
  })
  if (unpacked > LARGEST_UNPACKED) throw new Error('The workbook is too large')
  const rowsOf = async (workbook: Buffer) => {
    const sheets = await readSheets(workbook)
    const tables = sheets.filter(({ data }) => isTable(data))
    const read = tables.length === 1 ? tables[0] : sheets[0]
    const otherSheets = tables.filter((one) => one !== read).map(({ sheet }) => sheet)
    return { rows: read?.data ?? [], otherSheets }
  }
  // 1C names the texts of its workbooks "SharedStrings.xml", and refers to them as "sharedStrings.xml".
  const renamed = () => bytes.toString('latin1').replaceAll('xl/SharedStrings.xml', 'xl/sharedStrings.xml')
  return rowsOf(bytes).catch(() => rowsOf(Buffer.from(renamed(), 'latin1')))
}
/** A price list may begin with a sheet that only has the supplier's terms. */
const isTable = (rows: readonly unknown[][]) =>
  rows.filter((row) => row.filter((cell) => cell !== null).length > 1).length > 1

async function csvRows(bytes: Buffer): Promise<unknown[][]> {
  const { parse } = await import('csv-parse/sync')
  const text = decodeText(bytes)
  if (text.includes('\0')) throw new Error('This is no text')
  return parse(text, {
    delimiter: delimiterOf(text),
    bom: true,
    relax_quotes: true,
    relax_column_count: true,
    to: MOST_ROWS + 1,
  })
}

/** UTF-8, or else what Excel writes on a Ukrainian Windows. */
function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

/**
 * The one that most lines have equally often: a comma also stands in "1200,5" and in the report's title above the columns, a
 * semicolon in «чорний; M».
 */
function delimiterOf(text: string): string {
  const lines = text
    .slice(0, 10_000)
    .replace(/"[^"]*"/g, '')
    .split(/\r?\n/)
  const alike = (sign: string) => {
    const counts = lines.map((line) => line.split(sign).length - 1)
    return Math.max(...counts.map((count) => (count ? counts.filter((one) => one === count).length : 0)))
  }
  return [';', '\t', ','].reduce((best, sign) => (alike(sign) > alike(best) ? sign : best))
}

/** A date is a day: its time is midnight, UTC. */
type Cell = string | number | boolean | Date | null | undefined
export interface Sheet {
  name: string
  /** `format` is how the column shows its numbers: "#,##0.00". */
  columns: readonly { title: string; width?: number; format?: string }[]
  rows: readonly (readonly Cell[])[]
}

export async function workbookBytes(sheets: readonly Sheet[]): Promise<Buffer> {
  const { default: writeWorkbook } = await import('write-excel-file/node')
  return writeWorkbook(
    sheets.map(({ name, columns, rows }) => ({
      sheet: name.replace(/[[\]/\\:*?]/g, ' ').slice(0, 31),
      stickyRowsCount: 1,
      columns: columns.map(({ title, width }) => ({ width: width ?? Math.max(12, title.length + 2) })),
      data: [
        columns.map(({ title }) => ({ value: title, fontWeight: 'bold' as const })),
        ...rows.map((row) =>
          row.map((value, place) => {
            if (value instanceof Date) return { value, format: 'dd.mm.yyyy' }
            return typeof value === 'number' ? { value, format: columns[place]?.format } : value
          }),
        ),
      ],
    })),
  ).toBuffer()
}

/** A workbook as an answer. */
export const workbookFile = (name: string, sheets: readonly Sheet[]) =>
  file({
    name,
    type: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    bytes: () => workbookBytes(sheets),
  })
