import { openScreen, type Screen, screens } from '../screens'
import { expect, test } from '../service'

/** Where somebody chooses or takes goods: the screen, and what holds a name there. */
const NAMES = {
  pos: '.pos-line p',
  'stock-intake': '.stk-line b',
  'order-card': '.oitems-text > span',
  'order-link-item': '.olink-list b',
  'catalog-order': '.mo-lines span',
  'waybills-today': '.today-text > b',
  dropship: '.drop-order-goods b',
  'production-board': '.prod-job > :nth-child(2)',
  'phone-card': '.pw-item b',
  'phone-quick-sale': '.pw-sale-line b',
}

for (const [key, name] of Object.entries(NAMES))
  test(`${key}: a long name is read to its end, where the size stands`, async ({ page }) => {
    await page.setViewportSize({ width: 390, height: 844 })
    await openScreen(page, screens.find((screen) => screen.key === key) as Screen)
    const isEndShown = await page
      .locator(name)
      .first()
      .evaluate((element) => {
        element.textContent = 'Сукня жіноча літня міді з коротким рукавом, кишенями та поясом «Флоренція» · чорна, XL'
        element.scrollIntoView({ block: 'center' })
        const end = document.createRange()
        end.setStart(element.firstChild as Text, element.textContent.length - 1)
        end.setEndAfter(element.firstChild as Text)
        const { x, y, width, height } = end.getBoundingClientRect()
        return document.elementFromPoint(x + width / 2, y + height / 2) === element
      })
    expect(isEndShown).toBe(true)
  })
