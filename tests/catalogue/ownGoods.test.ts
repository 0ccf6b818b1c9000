/*
 * Covers goods that sellers keep by hand: creating and editing products, entering orders, and
 * buying from the public storefront under /s/. Small helpers locate shared controls, while `read`,
 * `productOf` and `sell` go past the page to the API with what signing in returned. That lets a
 * test sell goods behind an open form, or compare the stored stock with what the form claims.
 * Where a route, a held answer or a dialog handler appears, it stands before the press that meets
 * it, and moving it would change what is tested.
 */
import type { Locator, Page } from '@playwright/test'
import type { ManualProductRecord } from '../../src/catalogue/manualProduct'
import { signInWith } from '../members'
import { scanCode } from '../scanner'
import { expect, holdAnswers, loseAnswer, showShop, signIn, test } from '../service'

/**
 * What signIn returns is also passed as the options of API requests, so it has to keep the shape
 * that those accept.
 */
type Me = Awaited<ReturnType<typeof signIn>>
const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='
const PHOTO = { name: 'photo.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') }
const SVG = { name: 'logo.svg', mimeType: 'image/svg+xml', buffer: Buffer.from('<svg onload="alert(1)"/>') }

/**
 * With exact, a string must be the whole name, so «Товар» does not find «Додати товар». It has no
 * effect on a regular expression, which is used where a name also holds a price or a count.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const goodsField = (page: Page) => page.getByRole('combobox', { name: 'Додати товар' })
const offered = (page: Page) => page.getByRole('listbox', { name: 'Товари' }).getByRole('option')
const read = async (page: Page, me: Me, address: string) => (await page.request.get(address, me)).json()
/**
 * Takes the first product whose Ukrainian name contains the text, so a caller has to pass a part
 * that no other product shares.
 */
const productOf = async (page: Page, me: Me, name: string): Promise<ManualProductRecord> =>
  (await read(page, me, '/api/manual/products')).items.find((one: ManualProductRecord) => one.name_uk.includes(name))
/**
 * Gives back the raw response without checking it. The sale happens on the server, and an open
 * page is not told.
 */
const sell = (page: Page, me: Me, sku: string, qty: number) =>
  page.request.post('/api/manual/orders', { ...me, data: { items: [{ sku, qty }] } })

test('a new product with sizes is bought from the storefront on a phone', async ({ page, browser, baseURL }) => {
  const me = await signIn(page, 'demo')
  await page.goto('/#catalog')
  await button(page, 'Додати товар').first().click()
  await page.locator('input[type=file]').setInputFiles([PHOTO, SVG])
  await expect(page.getByRole('alert')).toContainText('Не вдалося прочитати фото «logo.svg»')
  await expect(button(page, 'Фото 1')).toBeHidden()
  await page.locator('input[type=file]').setInputFiles([PHOTO, PHOTO])
  await expect(button(page, 'Фото 2')).toBeVisible()
  await page.getByLabel('Назва (укр)').fill('Сукня лляна')
  // A scanner ends an article with it, too: half a product would be made.
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Назва (рос)')).toBeFocused()
  // Typed with a space between the thousands and a decimal comma; the storefront has to ask for
  // the same sum as «1 200,50 ₴».
  await page.getByLabel('Ціна, ₴').fill('1 200,5')
  await page.getByText('Товар з розмірами').click()
  await button(page, 'Зберегти').click()
  await expect(page.getByRole('alert')).toHaveText('Додайте хоча б один розмір із артикулом')
  for (const [label, text] of Object.entries({ Розмір: 'M', SKU: 'DRESS-M', 'К-сть': '2' }))
    await page.getByLabel(label, { exact: true }).fill(text)
  await button(page, 'Зберегти').click()
  await button(page, /Публічна вітрина/).click()
  // The name becomes a usable address: «My Dress» is expected as my-dress, in lower case and with
  // a hyphen for the space.
  await page.getByPlaceholder('myshop', { exact: true }).fill('My Dress')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('link', { name: /\/s\/my-dress$/ })).toBeVisible()

  // A page made from the browser gets a context of its own, so the buyer does not share the
  // seller's sign-in. For the same reason baseURL has to be handed over again.
  const buyer = await browser.newPage({ baseURL, viewport: { width: 390, height: 844 }, hasTouch: true })
  await buyer.goto('/s/my-dress')
  await button(buyer, 'Додати в кошик').click()
  await button(buyer, 'Замовити · 1 200,50 ₴').click()
  await expect(buyer.getByRole('alert')).toContainText('повний номер')
  await buyer.getByLabel('Телефон').fill('+380671112233')
  // The phone's keyboard covers the button, until its own one is pressed in the last field.
  await buyer.getByLabel('Місто').press('Enter')
  await expect(buyer.getByLabel('Місто')).not.toBeFocused()
  // A double press must make one order: of the 2 pieces entered above, 1 has to be left in the
  // stock below.
  await button(buyer, /^Замовити/).dblclick()
  await expect(buyer.getByText('Замовлення прийнято!')).toBeVisible()
  await buyer.close()
  expect((await read(page, me, '/api/master-stock?search=DRESS-M')).items[0].qty).toBe(1)
})

test('goods of another ФОП show their count to a further product, and get a new article at both', async ({ page }) => {
  const me = await signIn(page)
  const cup = { name_uk: 'Чашка синя', sku: 'CUP-BLUE', qty: 24, cost_price: 80, price: 100, shop_id: 1 }
  await page.request.post('/api/manual/products', { ...me, data: cup })
  await page.goto('/#catalog')
  await button(page, 'Додати товар').first().click()
  await page.getByLabel('ФОП', { exact: true }).selectOption('2')
  await page.getByLabel('Назва (укр)').fill('Кухоль синій')
  await page.getByLabel('Ціна, ₴').fill('130')
  await page.getByLabel('Залишок').fill('5')
  // The article differs from CUP-BLUE in case and still finds it. The 5 typed before gives way to
  // the shared 24, the cost of 80 comes along, and the count is locked.
  await page.getByLabel('Артикул (SKU)').fill('cup-blue')
  await expect(page.getByLabel('Залишок')).toHaveValue('24')
  await expect(page.getByLabel('Собівартість, ₴')).toHaveValue('80')
  await expect(page.getByLabel('Залишок')).toBeDisabled()
  await button(page, 'Зберегти').click()

  await button(page, /Кухоль синій/).click()
  await page.getByLabel('Артикул (SKU)').fill('CUP-NAVY')
  await expect(page.getByRole('status')).toContainText('артикул і розміри зміняться й там')
  await button(page, 'Зберегти').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  // The new article reaches the first product although the second one was edited. Its price stays
  // at 100, as the price of 130 belongs to the other product alone.
  expect(await productOf(page, me, 'Чашка синя')).toMatchObject({ sku: 'CUP-NAVY', qty: 24, price: 100 })
})

test('whoever is kept to one ФОП is told, before saving, that another one has the same goods', async ({ page }) => {
  const rights = { sections: ['catalog'], actions: ['prices'], hidden_fields: [], bank: false }
  const me = await signInWith(page, rights)
  for (const shop_id of [1, 2]) {
    const cup = { name_uk: 'Чашка біла', sku: 'CUP-WHITE', price: 100, shop_id }
    await page.request.post('/api/manual/products', { ...me, data: cup })
  }
  // The products for both ФОПи had to be made under the wider rights. The same rights are now
  // narrowed to shop 2, whose product shares its article with one that lies outside them.
  await signInWith(page, { ...rights, shops: [2] })
  await page.goto('/#catalog')
  await button(page, /Чашка біла/).click()
  await page.getByLabel('Артикул (SKU)').fill('CUP-SNOW')
  await expect(page.getByRole('status')).toContainText('змінити їх може власник акаунта')
})

test('a size keeps its barcode and its orders with another name and article at once, and with that of another size', async ({
  page,
}) => {
  const me = await signIn(page)
  const size = { price: null, cost_price: 900, qty: 3 }
  const variations = ['S', 'M'].map((name) => ({ ...size, size: name, sku: `COAT-${name}` }))
  await page.request.post('/api/manual/products', { ...me, data: { name_uk: 'Пальто', price: 2400, variations } })
  // The barcode is linked to an article, so a renamed article has to take the link with it, or
  // scanning would lead nowhere.
  await page.request.post('/api/scan/link', { ...me, data: { code: '4829000000006', sku: 'COAT-S' } })
  // One of 3 pieces is sold under the old article. After the renaming 2 must be left, and deleting
  // the order at the end must bring back 3.
  const { id } = await (await sell(page, me, 'COAT-S', 1)).json()
  await page.goto('/#catalog')
  await button(page, /Пальто/).click()
  // Size and article change in one save, so neither of the old names is left to recognise the size
  // by.
  await page.getByLabel('Розмір', { exact: true }).first().fill('44')
  await page.getByLabel('SKU').first().fill('COAT-44')
  await button(page, 'Зберегти').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await productOf(page, me, 'Пальто')).variations[0]).toMatchObject({ size: '44', sku: 'COAT-44', qty: 2 })
  expect(await read(page, me, '/api/scan/resolve?code=4829000000006')).toMatchObject({ sku: 'COAT-44' })
  await button(page, /Пальто/).click()
  // The two sizes now trade articles. The barcode has to follow its size to COAT-M; if it went by
  // the text COAT-44, it would end up at the other size.
  await page.getByLabel('SKU').first().fill('COAT-M')
  await page.getByLabel('SKU').nth(1).fill('COAT-44')
  await button(page, 'Зберегти').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await read(page, me, '/api/scan/resolve?code=4829000000006')).toMatchObject({ sku: 'COAT-M' })
  // The order was made under COAT-S, two articles ago, and its piece still has to return to the
  // first size.
  await page.request.delete(`/api/manual/orders/${id}?shop_id=1`, me)
  expect((await productOf(page, me, 'Пальто')).variations[0]).toMatchObject({ qty: 3 })
})

test('whoever goes up in a refused form and presses again sees what is still wrong', async ({ page }) => {
  // The screen is low enough that the ФОП field and the alert cannot be in view together, which
  // the loop below relies on and checks.
  await page.setViewportSize({ width: 390, height: 600 })
  await signIn(page)
  await page.goto('/#catalog')
  await button(page, 'Товар').click()
  await page.getByText('Товар з розмірами').click()
  const problem = page.getByRole('alert')
  // The last two names are refused with the same words. The alert's text does not change between
  // them, so scrolling to it cannot depend on a new text.
  for (const [name, text] of [
    ['', 'Вкажіть назву (укр)'],
    ['Сукня', 'Додайте хоча б один розмір із артикулом'],
    ['Сукня лляна', 'Додайте хоча б один розмір із артикулом'],
  ] as const) {
    await page.getByLabel('Назва (укр)').fill(name)
    await page.getByLabel('ФОП', { exact: true }).scrollIntoViewIfNeeded()
    await expect(problem).not.toBeInViewport()
    // A real press doesn't scroll to the button's place in the form, which its sticky foot has left.
    await page.getByRole('dialog').getByRole('button', { name: 'Зберегти' }).dispatchEvent('click')
    await expect(problem).toHaveText(text)
    await expect(problem).toBeInViewport({ ratio: 1 })
  }
})

test('an editor that was opened before a sale does not write the old quantity back', async ({ page }) => {
  const me = await signIn(page)
  await page.goto('/#catalog')
  await button(page, /Чайник керамічний/).click()
  // The editor is open already and still holds the count from before this sale.
  await sell(page, me, 'DIM-CHY', 2)
  await page.getByLabel('Ціна, ₴').fill('900')
  await button(page, 'Зберегти').click()
  // The new price stands beside the count that the sale left. Had saving written the old quantity
  // back, it would say 9, the 7 and the 2 that were sold.
  await expect(button(page, /Чайник керамічний/)).toContainText('900 ₴7 шт')
})

test('who may not see costs is asked for none, and changes only the words of goods on sale', async ({ page }) => {
  await signInWith(page, { sections: ['catalog'], hidden_fields: ['cogs'] })
  await page.goto('/#catalog')
  await button(page, 'Додати товар').click()
  await page.getByLabel('Назва (укр)').fill('Глечик')
  await page.getByLabel('Ціна, ₴').fill('300')
  await expect(page.getByLabel(/^Собівар/)).toHaveCount(0)
  await page.getByLabel('Товар з розмірами').check()
  await page.getByLabel('Розмір', { exact: true }).fill('1 л')
  await page.getByLabel('SKU').fill('GL-1')
  await page.getByLabel('К-сть').fill('3')
  // Sizes bring a set of fields of their own, so the missing cost is checked once more after
  // switching to them.
  await expect(page.getByLabel(/^Собівар/)).toHaveCount(0)
  await button(page, 'Зберегти').click()

  await button(page, /Глечик/).click()
  // These rights name no actions. Price and count could be filled in while the product was new,
  // but are locked once it is saved.
  await expect(page.getByLabel('Ціна, ₴')).toBeDisabled()
  await expect(page.getByLabel('К-сть')).toBeDisabled()
  // The pieces would leave the stock with their article, or with its size.
  await expect(page.getByLabel('SKU')).toBeDisabled()
  for (const name of ['Прибрати розмір', 'Видалити']) await expect(button(page, name)).toHaveCount(0)
  await expect(page.getByLabel('Товар з розмірами')).toHaveCount(0)
  await page.getByLabel('Назва (укр)').fill('Глечик з глини')
  await button(page, 'Зберегти').click()
  await expect(button(page, /Глечик з глини/)).toContainText('300 ₴')
})

test('one new product after another goes to the ФОП that was chosen for the first', async ({ page }) => {
  await signIn(page)
  await page.goto('/#catalog')
  const shop = page.getByLabel('ФОП', { exact: true })
  await button(page, 'Додати товар').click()
  await shop.selectOption({ index: 1 })
  // Read from the form, so that the test does not depend on which ФОП stands second in the list.
  const chosen = await shop.inputValue()
  await page.getByLabel('Назва (укр)').fill('Глечик')
  await button(page, 'Зберегти').click()
  await expect(button(page, /Глечик/)).toBeVisible()
  await button(page, 'Додати товар').click()
  await expect(shop).toHaveValue(chosen)
  await expect(page.getByLabel('Назва (укр)')).toBeFocused()
  await page.getByLabel('Залишок').click()
  // Typing after a plain click has to replace what stands in the field: 5 must give 5, with no old
  // digit before or after it.
  await page.keyboard.type('5')
  await expect(page.getByLabel('Залишок')).toHaveValue('5')
  await button(page, 'Скасувати').click()

  // With the page narrowed to one shop, a product made for another ФОП does not belong in the
  // list, so a message has to say where it went.
  await showShop(page, 1)
  await button(page, 'Додати товар').click()
  await shop.selectOption(chosen)
  await page.getByLabel('Назва (укр)').fill('Макітра')
  await button(page, 'Зберегти').click()
  await expect(page.getByText('Він належить іншому ФОПу')).toBeVisible()
})

test('a kit is sold with a prepayment, once also after a lost answer, and gets its waybill in one step', async ({
  page,
}) => {
  const me = await signIn(page)
  const ownOrders = async (): Promise<{ id: number }[]> =>
    (await read(page, me, '/api/orders/list?marketplace=manual&days=1&page_size=200')).items
  // The ids from before tell the new order apart from those that are there already, so the test
  // does not rely on an empty list.
  const before = (await ownOrders()).map(({ id }) => id)
  await page.goto('/#catalog')
  await button(page, 'Додати замовлення').click()
  // The server finds the ФОП whose goods are sold, unless one is named.
  await expect(page.getByLabel('ФОП', { exact: true })).toHaveValue('0')
  await goodsField(page).fill('nabir-vechir')
  await page.getByRole('option', { name: /Теплий вечір/ }).click()
  await button(page, 'Додати').click()
  // The field is not clicked before typing: after «Додати» the cursor has to be back in it.
  for (const one of ['Плед', 'Свічка']) {
    await page.keyboard.type(one)
    await offered(page).first().click()
    await button(page, 'Додати').click()
  }
  // In a full dialog the next line's cross comes under the mouse.
  await page.setViewportSize({ width: 1280, height: 480 })
  await button(page, /^Прибрати .*Плед/).dblclick()
  // Three lines less one. The second press of the double click must not take the line that moved
  // up.
  await expect(page.getByRole('list', { name: 'Товари замовлення' }).getByRole('listitem')).toHaveCount(2)
  await button(page, /^Прибрати .*Свічка/).click()
  await page.setViewportSize({ width: 1280, height: 720 })
  await page.getByLabel("Ім'я").fill('Ірина')
  // Goods are written off by the button alone.
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Прізвище')).toBeFocused()
  await page.getByLabel('Прізвище').fill('Гончар')
  // The cursor goes behind what the field holds at the start. The number typed there with its
  // leading 0 has to be stored as +380501234987, without a doubled prefix.
  await page.getByLabel('Телефон').press('End')
  await page.keyboard.type('0501234987')
  // A city that is typed but not picked from the suggestions makes no address yet, so the first
  // press is refused.
  await page.getByPlaceholder('Почніть вводити місто').fill('Львів')
  await button(page, 'Створити').click()
  await expect(page.getByRole('alert')).toContainText('Адреса неповна')
  await page
    .getByRole('button', { name: /^Львів/ })
    .first()
    .click()
  // The word boundary keeps №2 from matching №20 or №21.
  await page.getByRole('button', { name: /№2\b/ }).first().click()
  await page.getByText('Передоплата + наложка').click()
  await page.getByLabel('Передоплата, ₴').fill('2890')
  await button(page, 'Створити').click()
  await expect(page.getByRole('alert')).toContainText('Вкажіть суму передоплати')
  // As the waybill reckons it.
  await page.getByLabel('Передоплата, ₴').fill('890,50')
  // The remainder is shown in whole hryvnias although the prepayment has 50 kopiyky. \s also
  // matches the no-break space that may stand between the thousands.
  await expect(page.getByText(/^Наложка в ТТН/)).toContainText(/2\s000/)
  await page.getByLabel('Передоплата, ₴').fill('890')
  // The buyer pays this one.
  await page.getByLabel('ФОП', { exact: true }).selectOption('2')
  // Goods that are picked but not added would be missing from the order, so creating it is refused
  // until they are added or the field is emptied.
  await goodsField(page).fill('Плед')
  await offered(page).first().click()
  await button(page, 'Створити').click()
  await expect(page.getByRole('alert')).toContainText('ще не в замовленні')
  await page.getByLabel('Кількість').click()
  await page.keyboard.type('3')
  await expect(page.getByLabel('Кількість')).toHaveValue('3')
  await goodsField(page).fill('')
  // Two things could double the order here, the lost answer and the double press. The list of new
  // ids below has to hold exactly one.
  await loseAnswer(page, '**/api/manual/orders')
  await button(page, 'Створити').dblclick()
  await expect(button(page, /Свічка з бджолиного/)).toContainText('22 шт')
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByText('Замовлення створено')).toBeVisible()
  const made = (await ownOrders()).filter((order) => !before.includes(order.id))
  expect(made).toHaveLength(1)

  const address = `/api/orders/${made[0]?.id}`
  // The body is empty, so whatever the waybill needs has to come from the order as it was stored.
  const waybill = await page.request.post(`${address}/np-auto`, { ...me, data: {} })
  // The answer's text serves as the message of the assertion, so a refused waybill shows its
  // reason in the report.
  expect(waybill.ok(), await waybill.text()).toBe(true)
  expect(await read(page, me, address)).toMatchObject({
    shop_id: 2,
    phone: '+380501234987',
    prepaid: 890,
    ttn: expect.stringMatching(/^\d{14}$/),
  })
})

test('goods are suggested beside their field, also while its sheet still slides in', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  // Runs before the page's own scripts, so animations started through Element.animate are caught
  // from the beginning. They are moved to 100 ms and stopped there by a rate of 0, which holds the
  // sheet halfway through its slide.
  await page.addInitScript(() => {
    const { animate } = Element.prototype
    Element.prototype.animate = function (...how) {
      return Object.assign(animate.apply(this, how), { currentTime: 100, playbackRate: 0 })
    }
  })
  await signIn(page)
  await page.route('**/master-stock/sellable*', (route) => route.abort())
  await page.goto('/#catalog')
  await button(page, 'Замовлення').click()
  await goodsField(page).fill('Плед')
  // A box can be null when the element is not shown. NaN then makes the comparison fail, so the
  // poll tries again, where a 0 could pass for a real position.
  const topOf = async (one: Locator) => (await one.boundingBox())?.y ?? Number.NaN
  const distance = async () => (await topOf(offered(page))) - (await topOf(button(page, 'Додати')))
  // The result is dropped on purpose. Measuring waits for the options, so the list has been placed
  // beside the halted sheet before the movement goes on.
  await distance()
  await page.evaluate(() => {
    for (const movement of document.getAnimations()) movement.playbackRate = 1
  })
  // A precision of −1 accepts a difference below 5, so the list has to settle between 45 and 55
  // pixels below the top of the button. Polling gives the slide time to end.
  await expect.poll(distance).toBeCloseTo(50, -1)
})

test('Enter takes no goods that an earlier text has found', async ({ page }) => {
  await signIn(page)
  await page.goto('/#catalog')
  await button(page, 'Додати замовлення').click()
  await goodsField(page).click()
  // Options of the empty field have to be on screen first, or there would be nothing outdated for
  // Enter to take.
  await expect(page.getByRole('option', { name: /Склад/ }).first()).toBeVisible()
  // Nor does the mouse: until the answer comes, they are not offered.
  const release = await holdAnswers(page, '**/master-stock/sellable*')
  await goodsField(page).fill('trm')
  await expect(offered(page)).toHaveCount(0)
  await page.keyboard.press('Enter')
  // The answer comes after Enter was pressed. It may offer goods, but that earlier press must not
  // pick one of them, so the text stays.
  release()
  await expect(page.getByRole('option', { name: /TRM-AV/ })).toBeVisible()
  await expect(goodsField(page)).toHaveValue('trm')
  // From here the search fails outright. Enter still takes nothing, and the text is left for
  // another try.
  await page.route('**/master-stock/sellable*', (route) => route.abort())
  await goodsField(page).fill('ORG-KS')
  await page.keyboard.press('Enter')
  await expect(goodsField(page)).toHaveValue('ORG-KS')
})

test('each code that is scanned into an order adds a piece, also while the cursor waits for a quantity', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/#catalog')
  await button(page, 'Додати замовлення').click()
  await goodsField(page).click()
  for (const code of ['TK-450', 'TK-450']) await scanCode(page, code)
  // The cursor now stands in a quantity field. The code has to become a line of its own there,
  // with none of its characters left in the quantity, which still says 1.
  await page.getByLabel('Кількість', { exact: true }).first().click()
  await scanCode(page, 'BZB-40')
  const lines = page.getByRole('list', { name: 'Товари замовлення' }).getByRole('listitem')
  // Two scans of TK-450 make one line of 2 pieces rather than two lines; BZB-40 follows with 1.
  await expect(lines).toContainText([/2 ×/, /1 ×/])
  await expect(page.getByLabel('Кількість', { exact: true }).first()).toHaveValue('1')
  // What names nothing waits to be corrected: the order would lack it.
  await goodsField(page).click()
  for (const code of ['4829999999999', '4828888888888']) await scanCode(page, code)
  // Both codes are looked for in the same field: the second must not overwrite the first, or one
  // of the goods would be forgotten.
  for (const code of [/4829999999999/, /4828888888888/]) await expect(goodsField(page)).toHaveValue(code)
})

test('a line that somebody else has bought leaves the cart, and the rest can be paid', async ({ page }) => {
  const me = await signIn(page)
  await page.goto('/s/dim-kovalchuk')
  for (const name of [/Чайник/, /Свічка/]) await page.getByRole('article', { name }).getByText('Додати в кошик').click()
  await page.getByLabel('Телефон').fill('0671112233')
  // The whole stock is sold while the kettle lies in the buyer's cart, so the cart asks for a
  // piece that is no longer there.
  await sell(page, me, 'DIM-CHY', (await productOf(page, me, 'Чайник')).qty)
  // 1 210 ₴ is 890 for the kettle and 320 for the candle. After the refusal the kettle is gone
  // from the cart and 320 is left to pay.
  await button(page, 'Замовити · 1 210 ₴').click()
  await expect(page.getByRole('alert')).toContainText('Чайник керамічний')
  await button(page, 'Замовити · 320 ₴').click()
  await expect(page).toHaveURL(/\/api\/acquiring\//)
})

test('a buyer orders at no price that he has not seen, and after a lost answer once more without a second order', async ({
  page,
}) => {
  const me = await signIn(page)
  await loseAnswer(page, '**/api/storefront/*/order', { times: 1 })
  await page.goto('/s/dim-kovalchuk')
  await page
    .getByRole('article', { name: /Свічка/ })
    .getByText('Додати в кошик')
    .click()
  await page.getByLabel('Телефон').fill('0671112233')
  // Passes on the real storefront with the price of 320 raised to 420. It is set after the page
  // was opened, so the new price turns up at the next reading. A single * does not cross a slash,
  // so the order's own address is not touched.
  await page.route('**/api/storefront/*', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll('"price":320', '"price":420') })
  })
  // This press meets the new price and stops there. The second one, at 420, sends the order and
  // loses its answer; the third sends it again and reaches the payment.
  await button(page, 'Замовити · 320 ₴').click()
  await expect(page.getByRole('alert')).toContainText('Ціна щойно змінилася')
  await button(page, 'Замовити · 420 ₴').click()
  await expect(page.getByRole('alert')).toContainText('замовлення не подвоїться')
  await button(page, 'Замовити · 420 ₴').click()
  await expect(page).toHaveURL(/\/api\/acquiring\//)
  // Two orders were sent from the same form, and one is stored: the repeat has to be recognised as
  // the order that is there already.
  expect((await read(page, me, '/api/orders/list?marketplace=all&search=0671112233')).total).toBe(1)

  // Going back from the payment must not bring up the filled form again, from which the same goods
  // could be ordered twice.
  await page.goBack()
  await expect(page.getByText('Замовлення прийнято!')).toBeVisible()
  await page.getByRole('link', { name: 'Сторінка оплати' }).click()
  await button(page, /^Оплатити/).click()
  await page.getByRole('link', { name: 'Повернутися до магазину' }).click()
  await button(page, 'Замовити ще').click()
  await expect(button(page, 'Додати в кошик').first()).toBeVisible()
})

test('a storefront that could not be read is not called missing, and its form is one press from the goods', async ({
  page,
}) => {
  await page.route('**/api/storefront/*', (route) => route.fulfill({ status: 500, body: '' }), { times: 1 })
  await page.goto('/s/dim-kovalchuk')
  await button(page, 'Спробувати ще раз').click()
  await button(page, 'Додати в кошик').first().click()
  await button(page, /До оформлення/).click()
  await expect(button(page, /^Замовити/)).toBeInViewport()
  await expect(button(page, /До оформлення/)).toBeHidden()
  // The failing route was good for one request and is used up, so this is the server's own answer
  // to an unknown address, with a message of its own.
  await page.goto('/s/nobody')
  await expect(page.getByText('Вітрину не знайдено')).toBeVisible()
})

test('a caption is written from the product and posted to the channel', async ({ page }) => {
  await signIn(page)
  await page.goto('/#catalog')
  await button(page, /Худі з вишитим/).click()
  const name = page.getByLabel('Назва (укр)')
  const opened = await name.inputValue()
  await name.fill('Худі, ще не збережене')
  // The handler has to be in place before the press that raises the question. Dismissing it keeps
  // the editor open with the unsaved name.
  page.once('dialog', (question) => question.dismiss())
  await button(page, 'Опублікувати').click()
  await expect(name).toHaveValue('Худі, ще не збережене')
  // With the first name back nothing is unsaved, so publishing goes on without a question.
  await name.fill(opened)
  await button(page, 'Опублікувати').click()
  const caption = page.getByLabel('Текст поста')
  await caption.fill('Пишу сам')
  page.once('dialog', (question) => question.dismiss())
  await button(page, 'AI-текст поста').click()
  await expect(caption).toHaveValue('Пишу сам')
  // An empty caption has nothing to lose, so no question is due. Without a handler Playwright
  // would dismiss one, and no text would be written.
  await caption.fill('')
  await button(page, 'AI-текст поста').click()
  // Whoever doesn't see that it is posted posts it again.
  await page.setViewportSize({ width: 390, height: 560 })
  await button(page, 'В Telegram').click()
  await expect(page.getByText('Опубліковано в Telegram ✓')).toBeInViewport({ ratio: 1 })
  expect(await (await page.request.get('/outbox')).text()).toContain('Розміри: M, L')
})

test('an article is put right that others have already: its pieces come to theirs, when they are more', async ({
  page,
}) => {
  const { headers } = await signIn(page)
  // Takes the place of the file's own `read` within this test. A search may return further
  // articles, hence the exact comparison.
  const read = async () => {
    const { items } = await (await page.request.get('/api/master-stock?search=TK-450', { headers })).json()
    return items.find(({ sku }: { sku: string }) => sku === 'TK-450').qty as number
  }
  const before = await read()
  const data = { name_uk: 'Кружка з нової поставки', sku: 'PB2000', qty: 6, price: 90, cost_price: 50 }
  // Posted with 8 pieces, of which 2 are sold next, so that the 6 in `data` is what is left.
  await page.request.post('/api/manual/products', { headers, data: { ...data, qty: 8 } })
  await sell(page, { headers, token: '' }, data.sku, 2)
  await page.goto('/#catalog')
  await page.getByText(data.name_uk).first().click()
  const editor = page.getByRole('dialog', { name: 'Редагувати товар' })
  // Typing 8 counts the 2 sold pieces that still wait to be sent, so the editor mentions them. The
  // 6 that follows leaves them out.
  await editor.getByLabel('Залишок').fill('8')
  await expect(editor).toContainText('Ще 2 шт продано й чекають відправки')
  await editor.getByLabel('Залишок').fill('6')
  await editor.getByLabel('Артикул (SKU)').fill('TK-450')
  const choice = editor.getByRole('group', { name: `Під артикулом TK-450 на Складі вже ${before} шт. А ці 6 шт?` })
  await expect(choice).toBeVisible()
  // Saving is refused until the question is answered, because the article's stock depends on
  // whether these 6 are pieces that it counts already.
  await editor.getByRole('button', { name: 'Зберегти' }).click()
  await expect(editor).toContainText('Вкажіть, чи ці 6 шт — ті самі')
  await choice.getByText('Це ще інші').click()
  await editor.getByRole('button', { name: 'Зберегти' }).click()
  await expect(editor).toBeHidden()
  // Other pieces are added to what was there: the sum has to be the earlier count plus 6, neither
  // of the two alone.
  expect(await read()).toBe(before + 6)
})
