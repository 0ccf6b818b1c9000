/*
 * Prints labels from the kit's page and reads the barcodes in screenshots of the print window with
 * a real decoder. `printLabels` opens the dialog, lets the test fill it in and returns the popup;
 * `scan` then runs the decoder in the first page, on the picture taken of the popup.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { expect, test } from './gallery'

/**
 * CSS counts 96 pixels to an inch of 25.4 mm, so a 40×30 mm label becomes a viewport of 151×113.
 */
const MM = 96 / 25.4
const LONG_NAME = `Рюкзак 🎒 ${'міський водонепроникний <b>"чорний"</b> & '.repeat(12)}`

// Dots of a usual label printer: 203 to the inch.
test.use({ deviceScaleFactor: 203 / 96 })

/** What a scanner reads in a picture. */
async function scan(page: Page, picture: Buffer): Promise<string[]> {
  await page.addScriptTag({ path: 'node_modules/barcode-detector/dist/iife/ponyfill.js' })
  // The decoder gets its program as bytes, so it needn't load it over the network; base64 because
  // arguments of `evaluate` are serialised.
  const wasm = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm').toString('base64')
  return page.evaluate(
    async ([program, png]) => {
      const bytes = (text = '') => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
      // biome-ignore lint/suspicious/noExplicitAny: the script tag puts it there
      const { BarcodeDetector, prepareZXingModule } = (window as any).BarcodeDetectionAPI
      prepareZXingModule({ overrides: { wasmBinary: bytes(program).buffer } })
      const detector = new BarcodeDetector({ formats: ['code_128'] })
      const found = await detector.detect(new Blob([bytes(png)], { type: 'image/png' }))
      return found.map((one: { rawValue: string }) => one.rawValue)
    },
    [wasm, picture.toString('base64')],
  )
}

async function printLabels(page: Page, choose: () => Promise<void>, article = 'Друк штрих-коду') {
  await page.goto('/kit.html?only=brands')
  await page.getByRole('button', { name: article }).click()
  await choose()
  // The wait starts before the click, or a popup that opens at once could be missed.
  const opened = page.waitForEvent('popup')
  await page.getByRole('button', { name: 'Друкувати' }).click()
  const sheet = await opened
  await sheet.locator('.lb').first().waitFor()
  await sheet.emulateMedia({ media: 'print' })
  return sheet
}

test('a label of the roll holds a code that a scanner reads, whatever the name is', async ({ page }) => {
  const sheet = await printLabels(page, async () => {
    await page.getByLabel('Назва для друку').fill(LONG_NAME)
    await page.getByLabel('Кількість наклейок').fill('500')
  })
  // 500 were asked for: the count stops at 200.
  await expect(sheet.locator('.lb')).toHaveCount(200)
  await expect(sheet.locator('.nm').first()).toHaveText(LONG_NAME.trim())
  await sheet.setViewportSize({ width: Math.round(40 * MM), height: Math.round(30 * MM) })
  expect(await scan(page, await sheet.screenshot())).toEqual(['KX-10482'])
  const pdf = await sheet.pdf({ width: '40mm', height: '30mm' })
  // `\b` keeps `/Type /Pages`, the node that lists the pages, out of the count, so 200 means one
  // page for a label.
  expect(pdf.toString('latin1').match(/\/Type\s*\/Page\b/g)).toHaveLength(200)
})

test('a long article is read on the smallest label too, which is told to be too small', async ({ page }) => {
  const told = page.getByText('Артикул довгий: візьміть наклейку 58×40.')
  const sheet = await printLabels(page, () => expect(told).toBeVisible(), 'Довгий артикул')
  await sheet.setViewportSize({ width: Math.round(40 * MM), height: Math.round(30 * MM) })
  expect(await scan(page, await sheet.screenshot())).toEqual(['NABIR-VECHIR-2026-XXL'])
})

test('a sheet of labels for scissors is read whole', async ({ page }) => {
  const sheet = await printLabels(page, async () => {
    await page.getByRole('button', { name: 'Аркуш A4' }).click()
    await page.getByRole('button', { name: '58×40' }).click()
    // Unlike `fill`, a click and a key don't clear the field; nine codes come out only if the
    // digit replaces what stood there.
    await page.getByLabel('Кількість наклейок').click()
    await page.keyboard.type('9')
  })
  // A4 is 210×297 mm; 8 mm less on every side leaves 194×281.
  await sheet.setViewportSize({ width: Math.round(194 * MM), height: Math.round(281 * MM) })
  const label = await sheet.locator('.lb').first().boundingBox()
  expect([label?.width, label?.height].map((side) => Math.round((side ?? 0) / MM))).toEqual([58, 40])
  expect(await scan(page, await sheet.screenshot())).toEqual(Array(9).fill('KX-10482'))
})
