import { expect, test } from 'vitest'
import { linesOf, makePdf, widthOf } from './pdf'

test.each([
  ['Планшет 10,1″', 'Планшет 10,1"'],
  ['USB‑C', 'USB-C'],
  ['Чайний набір «Їжак»'.normalize('NFD'), 'Чайний набір «Їжак»'],
])('%s is written whole', async (text, alike) => {
  const widths: number[] = []
  await makePdf('', 'A4', (pdf) => {
    pdf.addPage()
    widths.push(...[text, alike].map((one) => widthOf(pdf, one, { size: 10 })))
  })
  expect(widths[0]).toBe(widths[1])
})

test('a word that is longer than its line goes on in the next', async () => {
  const text = `Чохол/${'силіконовий/'.repeat(5)} мʼятний`
  const lines: string[] = []
  await makePdf('', 'A4', (pdf) => {
    pdf.addPage()
    lines.push(...linesOf(pdf, text, 100, 9, { size: 10 }))
    expect(Math.max(...lines.map((line) => widthOf(pdf, line, { size: 10 })))).toBeLessThanOrEqual(100)
  })
  expect(lines.join('').replaceAll(' ', '')).toBe(text.replaceAll(' ', ''))
})
