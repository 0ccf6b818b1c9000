const WIDTH = 1200
const LEFT = 70
const TOP = 170
const TABLE_WIDTH = 1060
const INK = '#16151a'
const FONT = 'system-ui, -apple-system, "Segoe UI", Roboto, sans-serif'

function fitted(pen: CanvasRenderingContext2D, text: string, width: number) {
  let shown = text
  while (pen.measureText(shown).width > width && shown.length > 3) shown = shown.slice(0, -2)
  return shown === text ? text : `${shown.trimEnd()}…`
}

export function drawTableImage(title: string, rows: string[][]): string {
  const columns = Math.max(...rows.map((cells) => cells.length))
  const rowHeight = Math.min(110, Math.max(58, Math.floor(940 / (rows.length || 1))))
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH
  canvas.height = Math.max(700, 260 + rowHeight * rows.length)
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('Браузер не зміг намалювати таблицю')
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, WIDTH, canvas.height)
  pen.textBaseline = 'middle'
  pen.fillStyle = INK
  pen.font = `700 60px ${FONT}`
  pen.fillText(title, LEFT, 95)

  const size = Math.min(34, Math.floor(rowHeight * 0.42))
  for (const [place, cells] of rows.entries()) {
    const top = TOP + place * rowHeight
    const isHeader = place === 0 && columns > 2
    pen.fillStyle = isHeader ? INK : '#f4f3f7'
    if (place % 2 === 0) pen.fillRect(LEFT, top, TABLE_WIDTH, rowHeight)
    let left = 92
    for (const [column, text] of cells.entries()) {
      const isName = columns === 2 && column === 0
      const width = TABLE_WIDTH * (columns !== 2 ? 1 / columns : isName ? 0.45 : 0.55)
      pen.fillStyle = isHeader ? '#fff' : isName ? '#5d5a66' : INK
      pen.font = `${isHeader || isName ? 650 : 500} ${size}px ${FONT}`
      pen.fillText(fitted(pen, text, width - 34), left, top + rowHeight / 2)
      left += width
    }
  }
  return canvas.toDataURL('image/png')
}
