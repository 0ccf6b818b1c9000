import { expect, test } from 'vitest'
import { makePdf, widthOf } from './pdf'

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
