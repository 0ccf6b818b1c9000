/**
 * Draws a titled table on a canvas and returns it as a PNG data URL. Sizes are settled first: row
 * count gives a least height and a font size, the font shrinks until words fit their columns, and
 * wrapped lines then fix each row's height. Only after that is the canvas sized and painted,
 * because the total height depends on all rows.
 */
const WIDTH = 1200
const LEFT = 70
const TOP = 170
const TABLE_WIDTH = 1060
const LEADING = 1.25
const SMALLEST = 20
const INK = '#16151a'
const FONT = 'system-ui, -apple-system, "Segoe UI", Roboto, sans-serif'

/** Facts are never cut off: a long one goes on in the next line, a word longer than the line amid itself. */
function linesOf(pen: CanvasRenderingContext2D, text: string, width: number): string[] {
  const fits = (line: string) => pen.measureText(line).width <= width
  const lines = ['']
  for (const word of text.split(/\s+/)) {
    const longer = `${lines.at(-1)} ${word}`.trimStart()
    if (fits(longer)) lines[lines.length - 1] = longer
    else {
      // A word that merely lacks room here also goes letter by letter, and comes out whole on the
      // new line.
      if (lines.at(-1)) lines.push('')
      for (const letter of word) {
        if (!fits(lines.at(-1) + letter)) lines.push('')
        lines[lines.length - 1] += letter
      }
    }
  }
  return lines
}

export function drawTableImage(title: string, rows: string[][]): string {
  const columns = Math.max(...rows.map((cells) => cells.length))
  // Five rows get 110 px each, twelve get 78 and twenty get 58; the font then starts at 34, 32 and
  // 24 px.
  const leastHeight = Math.min(110, Math.max(58, Math.floor(940 / (rows.length || 1))))
  let size = Math.min(34, Math.floor(leastHeight * 0.42))
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('Браузер не зміг намалювати таблицю')
  // With exactly two columns the first holds names and no row is a header.
  const isNameAt = (column: number) => columns === 2 && column === 0
  const widthOf = (column: number) => TABLE_WIDTH * (columns !== 2 ? 1 / columns : isNameAt(column) ? 0.45 : 0.55)
  const fontOf = (isHeader: boolean, column: number) => `${isHeader || isNameAt(column) ? 650 : 500} ${size}px ${FONT}`
  const holdsWords = (cells: string[], place: number) =>
    cells.every((text, column) => {
      pen.font = fontOf(place === 0 && columns > 2, column)
      return text.split(/\s+/).every((word) => pen.measureText(word).width <= widthOf(column) - 34)
    })
  // Stops at SMALLEST even if a word is still too wide; linesOf then breaks it.
  while (size > SMALLEST && !rows.every(holdsWords)) size--
  const drawn = rows.map((cells, place) => {
    const isHeader = place === 0 && columns > 2
    const texts = cells.map((text, column) => {
      pen.font = fontOf(isHeader, column)
      return linesOf(pen, text, widthOf(column) - 34)
    })
    const lineCount = Math.max(...texts.map((lines) => lines.length))
    // Three lines at 34 px need 3 × 34 × 1.25 + 34 = 161.5 px.
    return { isHeader, texts, height: Math.max(leastHeight, lineCount * size * LEADING + size) }
  })

  // Setting the size resets the context, so fonts and colours must be set after it.
  canvas.width = WIDTH
  canvas.height = Math.max(700, 260 + drawn.reduce((sum, { height }) => sum + height, 0))
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, WIDTH, canvas.height)
  pen.textBaseline = 'middle'
  pen.fillStyle = INK
  pen.font = `700 60px ${FONT}`
  pen.fillText(title, LEFT, 95)

  let top = TOP
  for (const [place, { isHeader, texts, height }] of drawn.entries()) {
    pen.fillStyle = isHeader ? INK : '#f4f3f7'
    if (place % 2 === 0) pen.fillRect(LEFT, top, TABLE_WIDTH, height)
    let left = 92
    for (const [column, lines] of texts.entries()) {
      pen.fillStyle = isHeader ? '#fff' : isNameAt(column) ? '#5d5a66' : INK
      pen.font = fontOf(isHeader, column)
      // Lines are centred on the row's middle: two of them sit half a line above and below it.
      for (const [line, text] of lines.entries())
        pen.fillText(text, left, top + height / 2 + (line - (lines.length - 1) / 2) * size * LEADING)
      left += widthOf(column)
    }
    top += height
  }
  return canvas.toDataURL('image/png')
}
