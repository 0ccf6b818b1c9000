import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import JsBarcode from 'jsbarcode'
import { knownChromium } from '../../scripts/chromium.mjs'
import type { ManualProductRecord } from '../../src/catalogue/manualProduct'
import { expect, test } from '../service'
import { button, fromMenu, goTo, PHONE, sheet, startPhone } from './workScreens'

const CODE = '4820000000017'
const FILM = path.resolve('test-results', `barcode-${process.pid}.y4m`)

/** One frame of a camera that looks at the barcode. */
function drawFilm() {
  const drawn: { encodings?: { data: string }[] } = {}
  JsBarcode(drawn, CODE, { format: 'EAN13' })
  const bars = drawn.encodings?.map(({ data }) => data).join('') ?? ''
  const [width, height] = [640, 480]
  const line = Buffer.from(
    Array.from({ length: width }, (_, x) => (bars[Math.floor((x - 100) / 4)] === '1' ? 16 : 235)),
  )
  const heading = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\nFRAME\n`)
  mkdirSync(path.dirname(FILM), { recursive: true })
  writeFileSync(
    FILM,
    Buffer.concat([heading, Buffer.alloc(width * height, line), Buffer.alloc((width * height) / 2, 128)]),
  )
}
test.beforeAll(drawFilm)

const FAKE_CAMERA = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
test.use({
  ...PHONE,
  launchOptions: {
    executablePath: knownChromium(),
    args: [...FAKE_CAMERA, `--use-file-for-fake-video-capture=${FILM}`],
  },
})

test('an unknown code is linked, counted into stock, and then sells its goods', async ({ page }) => {
  const me = await startPhone(page)
  const products: ManualProductRecord[] = (await me.read('/api/manual/products')).items
  const { sku, qty } = products.find((one) => one.sku && one.variations.length === 0) as ManualProductRecord
  const inStock = async () => (await me.read(`/api/master-stock?search=${sku}`)).items[0].qty

  await goTo(page, 'Склад')
  await button(page, 'Сканер приймання').click()
  const scanner = sheet(page, 'Сканер приймання')
  await expect(scanner).toContainText(`Код «${CODE}» не знайдено`, { timeout: 30_000 })
  const shownStream = () =>
    scanner.locator('video').evaluateHandle((video: HTMLVideoElement) => video.srcObject as MediaStream)
  const stateOf = (stream: Awaited<ReturnType<typeof shownStream>>) =>
    stream.evaluate((one) => one.getTracks().map(({ readyState }) => readyState))
  // A call takes the camera away; afterwards the picture is there again.
  await (await shownStream()).evaluate((one) => {
    for (const track of one.getTracks()) track.stop()
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(async () => stateOf(await shownStream())).toEqual(['live'])
  const stream = await shownStream()
  // What has come into stock since the first search is found by the same words.
  await page.route('**/api/master-stock?search=*', (route) => route.fulfill({ json: { items: [] } }), { times: 1 })
  const search = scanner.getByPlaceholder('Назва або артикул…')
  await search.fill(sku ?? '')
  await expect(scanner).toContainText('Нічого не знайдено')
  const found = button(scanner, new RegExp(`Артикул ${sku}$`))
  await expect(async () => {
    await button(scanner, 'Пропустити').click()
    await search.fill(sku ?? '')
    await expect(found).toBeVisible({ timeout: 1000 })
  }).toPass()
  await found.click()
  await expect(scanner).toContainText('✓ +1 · ')
  const [intake] = await Promise.all([page.waitForRequest('**/api/scan/intake'), button(scanner, /^Прийняти/).click()])
  await expect(scanner).toBeHidden()
  const taken = intake.postDataJSON().items[0].qty
  expect(await inStock()).toBe(qty + taken)
  await expect.poll(() => stateOf(stream)).toEqual(['ended'])

  await fromMenu(page, 'Каталог і продаж у точці')
  await button(page, 'Швидкий продаж').click()
  await button(page, 'Сканувати').click()
  await expect(page.getByText(/^\+1 · /)).toBeVisible()
  // What waits for the network would miss the sale, also after the scanner is closed.
  await page.context().setOffline(true)
  await expect(page.getByText('Немає звʼязку: код почекає')).toBeVisible()
  await button(page, 'Закрити сканер').click()
  const total = page.locator('.pw-sale-total')
  const before = (await total.textContent()) ?? ''
  await expect(button(page, 'Продати')).toBeDisabled()
  await page.context().setOffline(false)
  await expect(button(page, 'Продати')).toBeEnabled()
  await expect(total).not.toHaveText(before)
  await sheet(page, 'Швидкий продаж').getByLabel('ФОП').selectOption('2')
  const [sale] = await Promise.all([page.waitForRequest('**/api/manual/orders'), button(page, 'Продати').click()])
  await expect(sheet(page, 'Швидкий продаж')).toBeHidden()
  await expect(page.getByText('Продано', { exact: true })).toBeVisible()
  expect(sale.postDataJSON().shop_id).toBe(2)
  expect(await inStock()).toBe(qty + taken - sale.postDataJSON().items[0].qty)
})
