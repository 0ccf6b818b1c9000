// Each clip shows one real action. `press` and `show` take a shot with a caption; plain Playwright calls happen unseen.
const button = (place, name) => place.getByRole('button', { name, exact: typeof name === 'string' })
const text = (place, words) => place.getByText(words, { exact: typeof words === 'string' })
const dialog = (page) => page.getByRole('dialog').last()
const nextStep = (page) => page.getByRole('region', { name: 'Наступний крок' })
const orderOf = (page, words) => page.locator('tr.row').filter({ hasText: words }).locator('.ord-no')

/** Opens the listed orders in turn, and returns the first whose card has `wanted`, with the card closed again. */
async function findOrder({ page, calm }, orders, wanted) {
  await orders.first().waitFor()
  await calm()
  for (const order of await orders.all()) {
    await order.click()
    await nextStep(page).waitFor()
    await calm()
    const isFound = await wanted.isVisible()
    await page.keyboard.press('Escape')
    await nextStep(page).waitFor({ state: 'hidden' })
    if (isFound) return order
  }
  throw new Error(`No order of the demo data has ${wanted}`)
}

async function overview({ page, press, show }) {
  await show(text(page, 'Чистий прибуток'), 'Чистий прибуток — одразу', 1.8)
  await press(button(page, '90д'), 'Оберіть період')
  await show(text(page, 'Середній день'), 'Виручка й прибуток по днях', 1.18)
  await show(text(page, 'Додати витрати'), 'Видно, куди йдуть гроші', 1.6)
}

async function finance({ page, press, show, calm }) {
  // The last month is whole, whatever day it is; its first day is always within it.
  await button(page, 'Минулий').click()
  await calm()
  const lastMonth = new Date()
  lastMonth.setDate(0)
  await press(button(page, 'Додати витрату'), 'Внесіть свої витрати')
  await dialog(page).getByLabel('Сума, ₴').fill('4500')
  await dialog(page)
    .getByLabel('Дата')
    .fill(`${lastMonth.toLocaleDateString('sv').slice(0, 7)}-01`)
  await press(button(dialog(page), /^(Зберегти|Додати)/), 'Оренда, зарплата, реклама', 1.2)
  await dialog(page).waitFor({ state: 'hidden' })
  await press(button(page, 'По майданчиках'), 'Прибуток уже перераховано', 1.18)
  await show(text(page, 'Комісії та утримання'), 'Хто скільки приносить', 1.18)
}

async function orders(tools) {
  const { page, press, show } = tools
  const create = button(nextStep(page), /Виписати ТТН( Нова Пошта)?$/)
  const order = await findOrder(tools, orderOf(page, /Prom.*Післяплата/), create)
  await show(page.locator('tr.row').nth(2), 'Усі майданчики — в одному списку', 1.18)
  await press(order, 'Відкрийте замовлення')
  await press(create, 'Один клік — і накладна', 1.9)
  await show(button(nextStep(page), 'Друк ТТН'), 'ТТН готова до друку', 1.9)
}

async function chats({ page, press, show }) {
  await press(button(page, /Ірина Мельник/), 'Усі покупці — в одному вікні', 1.2)
  await press(button(page, 'AI-відповідь'), 'ШІ підготує відповідь', 1.6)
  await press(button(page, /^Надіслати( \(Cmd.*)?$/), 'Перевірте й надішліть', 1.6)
  await show(text(page, /є в наявності, ціна/).last(), 'Покупець отримав відповідь', 1.6)
}

async function stock({ page, press, show, calm }) {
  await page.getByPlaceholder('Пошук: артикул або назва').fill('TK-450')
  await page.locator('.stock-row').nth(5).waitFor({ state: 'detached' })
  await calm()
  await press(page.locator('.stock-name > button'), 'Один товар — кілька майданчиків', 1.3)
  await press(button(page, /^Прихід нової партії/), 'Приїхала нова партія', 1.3)
  await page.getByLabel('Кількість', { exact: true }).fill('20')
  await page.getByLabel(/^Собівартість за шт/).fill('210')
  await press(button(page, 'Додати партію'), 'Внесіть її один раз', 1.25)
  await calm()
  if (await dialog(page).isVisible()) await page.keyboard.press('Escape')
  await show(page.locator('.stock-row'), 'Залишок оновився всюди', 1.18)
}

async function ailisting({ page, press, show }) {
  await page.getByLabel('URL товару').fill('https://shop.example/thermos')
  await press(button(page, 'Завантажити товар'), 'Вставте посилання на товар', 1.3)
  await press(button(page, 'Написати опис'), 'Характеристики вже тут', 1.3)
  await show(text(page, /^Опис \(/), 'ШІ пише назву й опис', 1.18)
  await show(text(page, /^Ключові слова/), 'І ключові слова для пошуку', 1.18)
}

async function products({ page, press, show }) {
  await show(text(page, 'Поради ШІ'), 'Що докупити, де змінити ціну', 1.18)
  await press(button(page, /Деталі/), 'Відкрийте свій товар', 1.18)
  await press(button(dialog(page), /Стежити|Стежу/), 'Ціни конкурентів — поруч', 1.05)
  await show(button(dialog(page), /Стежу/), 'Про зміни напише Telegram', 1.05)
}

async function market({ page, press, show }) {
  await show(text(page, /^Де попит за ціною/), 'За якою ціною купують', 1.25)
  await show(text(page, /^Топ продавців/), 'Хто вже продає в ніші', 1.25)
  await press(button(page, 'Зробити висновок'), 'Запитайте ШІ')
  await button(page, 'Зробити висновок').waitFor({ state: 'hidden' })
  await show(text(page, 'Висновок'), 'Чи варто заходити', 1.25)
}

async function invoices({ page, press, show }) {
  await press(button(page, 'Рахунок на IBAN'), 'Потрібна передоплата?', 1.18)
  const amount = dialog(page).getByLabel(/^Сума/)
  await amount.fill('450')
  await show(amount, 'Впишіть лише суму', 1.8)
  await press(button(page, 'Створити посилання і QR'), 'Реквізити вже на місці', 1.6)
  await show(page.getByRole('img', { name: 'QR для оплати' }), 'QR і посилання — покупцю')
}

async function automations({ page, press, show }) {
  const toggle = (name) => page.getByRole('switch', { name })
  await press(toggle('Надсилати покупцю номер ТТН'), 'Увімкніть один тумблер', 1.25)
  await press(toggle('Дякувати за замовлення'), 'Покупцям пише Kordyx', 1.25)
  await press(button(page, 'Журнал'), 'Усе зроблене записано', 1.25)
  await show(text(page, 'Виконано').nth(1), 'Рутина йде без вас', 1.18)
}

async function tasks({ page, press, show }) {
  const title = 'Замовити коробки для відправок'
  await press(button(page, 'Список'), 'Справи команди — в календарі', 1.18)
  await page.getByRole('textbox', { name: 'Нова задача' }).fill(title)
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Kyiv' })
  await page.getByLabel('Коли нагадати').fill(`${today}T23:30`)
  await press(button(page, 'Високий'), 'Запишіть справу й час', 1.18)
  await press(button(page, 'Додати'), 'Додайте задачу', 1.18)
  await show(text(page, title), 'Нагадування прийде в Telegram')
}

async function parcel({ page, press, show }) {
  const reminder = 'Нагадувати забрати посилку'
  await page.locator('select', { hasText: 'У відділенні' }).selectOption({ label: 'У відділенні' })
  await show(page.locator('tr.row'), 'Посилки чекають у відділенні', 1.18)
  await button(page, 'Автоматизації').click()
  await press(page.getByRole('switch', { name: reminder }), 'Увімкніть нагадування', 1.25)
  await press(button(page.getByRole('listitem', { name: reminder }), 'Налаштувати'), 'Текст можна змінити', 1.25)
  await show(text(page, 'Покупець побачить'), 'Kordyx нагадає покупцю сам', 1.3)
}

async function receipt(tools) {
  const { page, press, show, calm } = tools
  const issue = button(page, 'Виписати чек').first()
  await press(button(page, /^Чекають чек/), 'Покупець забрав посилку', 1.3)
  await calm()
  await (await findOrder(tools, orderOf(page, /Prom|Розетка/), issue)).click()
  await press(issue, 'Чек — просто із замовлення', 1.9)
  await press(button(dialog(page), 'Видати чек'), 'Через вашу касу', 1.8)
  await show(text(nextStep(page), /^Чек видано ·/), 'Фіскальний чек видано', 1.9)
}

/** `needsPoster`: the landing does not show the clip, so sitePosters.mjs makes no poster of it. */
export const CLIPS = {
  overview: { address: '/#overview/all', play: overview },
  finance: { address: '/#finance', play: finance, needsPoster: true },
  orders: { address: '/#orders/all', play: orders },
  chats: { address: '/#chats', play: chats },
  stock: { address: '/#stock', play: stock },
  ailisting: { address: '/#ailisting', play: ailisting },
  products: { address: '/#products/prom', play: products, needsPoster: true },
  market: { address: '/#market', play: market, needsPoster: true },
  invoices: { address: '/#invoices', play: invoices },
  automations: { address: '/#automations', play: automations },
  tasks: { address: '/#tasks', play: tasks, needsPoster: true },
  'parcel-dark': { address: '/#orders/all', play: parcel },
  'receipt-dark': { address: '/#orders/all', play: receipt },
}
