// An account after two years beside the small one that it has grown from: `npm run bench -- grown`, some minutes.
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium } from '@playwright/test'
import { signIn, startService } from './service.mjs'
import { build, findChromium, run } from './setup.mjs'

const SHOP = 'bench-shop'
const WORD = 'термокухоль'
/** What a seller waits for, and the most seconds that he should. */
const ROWS = {
  shop: ['public shop on a phone: first goods', 3],
  catalogue: ['«Каталог» opens', 0.5],
  newProduct: ['a press there: «Додати товар»', 0.5],
  phoneCatalogue: ['the catalogue on a phone opens', 0.5],
  phoneProduct: ['a press there: «+ Новий товар»', 0.5],
  search: [`the stock's search, after the last letter`, 0.3],
  figures: ['figures after a change of an order', 0.15],
  status: ['a status for 500 orders', 0.5],
  products: ['a file of 6,000 new products', 2],
  others: ['meanwhile others wait at most', 2],
  sizes: ['a file of 3,000 new sizes', 2],
}

const median = (times) => times.sort((one, other) => one - other)[Math.floor(times.length / 2)]
async function timed(work) {
  const began = performance.now()
  await work()
  return (performance.now() - began) / 1000
}
async function several(work) {
  const times = []
  for (let turn = 0; turn < 5; turn++) times.push(await work(turn))
  return median(times)
}

/** From an event in the page to the end of the frame in which `css` is there. */
async function shownAfter(page, event, css, act) {
  await page.evaluate(
    ([event, css]) => {
      window.shown = new Promise((resolve) => {
        let began = 0
        addEventListener(event, ({ timeStamp }) => (began = timeStamp), true)
        const channel = new MessageChannel()
        channel.port1.onmessage = () => resolve((performance.now() - began) / 1000)
        const look = () =>
          began && document.querySelector(css)?.checkVisibility()
            ? channel.port2.postMessage(0)
            : requestAnimationFrame(look)
        requestAnimationFrame(look)
      })
    },
    [event, css],
  )
  await act()
  const late = new AbortController()
  const tooLate = setTimeout(60_000, undefined, { signal: late.signal }).then(
    () => Promise.reject(new Error(`${css} doesn't come`)),
    () => {},
  )
  return Promise.race([page.evaluate(() => window.shown), tooLate]).finally(() => late.abort())
}

async function inBrowser(address, session) {
  const browser = await chromium.launch({ executablePath: findChromium() || undefined, args: ['--no-sandbox'] })
  const local = { kordyx_token: session.token, kordyx_user: JSON.stringify(session.user) }
  const localStorage = Object.entries(local).map(([name, value]) => ({ name, value }))
  const storageState = { cookies: [], origins: [{ origin: address, localStorage }] }
  async function open(place, slowdown, options) {
    const page = await (await browser.newContext({ storageState, ...options })).newPage()
    const devtools = await page.context().newCDPSession(page)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    await page.goto(address + place, { waitUntil: 'commit' })
    return page
  }
  const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
  const times = {}
  try {
    times.shop = await several(async () => {
      let page
      const time = await timed(async () => {
        page = await open(`/s/${SHOP}`, 4, phone)
        await page.locator('.sf-grid img').first().waitFor()
      })
      await page.context().close()
      return time
    })

    const desk = await open('/#orders/all', 1, { viewport: { width: 1366, height: 768 } })
    await desk.locator('.ord-table tr.row').first().waitFor()
    await setTimeout(2_000)
    const goTo = (name) => desk.locator(`[data-nav=${name}]`).click()
    await goTo('stock')
    await desk.locator('.stock-row').first().waitFor()
    await setTimeout(2_000)
    const search = desk.getByPlaceholder('Пошук: артикул або назва')
    times.search = await shownAfter(desk, 'input', '.stock-table > ul[aria-busy=false]', async () => {
      await search.pressSequentially(WORD, { delay: 100 })
    })
    await setTimeout(2_000)
    times.catalogue = await shownAfter(desk, 'click', '.own-card', () => goTo('catalog'))
    const addProduct = desk.getByRole('button', { name: 'Додати товар' })
    times.newProduct = await shownAfter(desk, 'click', '[role=dialog]', () => addProduct.click())

    const hand = await open('/?native=1', 4, phone)
    await hand.getByRole('button', { name: 'Меню' }).click()
    const entry = hand.getByRole('button', { name: 'Каталог і продаж у точці' })
    times.phoneCatalogue = await shownAfter(hand, 'click', '.pw-sum', () => entry.click())
    const newProduct = hand.getByRole('button', { name: '+ Новий товар' })
    times.phoneProduct = await shownAfter(hand, 'click', '.pw-photos', () => newProduct.click())
  } finally {
    await browser.close()
  }
  return times
}

async function measure(folder) {
  const { address, service } = await startService(folder)
  try {
    const session = await signIn(address, 'owner@demo.test')
    async function ask(method, place, body) {
      const isForm = body instanceof FormData
      const answer = await fetch(address + place, {
        method,
        headers: { authorization: `Bearer ${session.token}`, ...(!isForm && { 'content-type': 'application/json' }) },
        body: isForm ? body : body && JSON.stringify(body),
      })
      if (!answer.ok) throw new Error(`${method} ${place}: ${answer.status} ${await answer.text()}`)
      return answer.json()
    }
    async function importing(lines) {
      const form = new FormData()
      form.set('file', new File([lines.join('\n')], 'goods.csv'))
      return timed(() => ask('POST', '/api/manual/import-file', form))
    }
    await ask('POST', '/api/manual/storefront', { slug: SHOP })
    const times = await inBrowser(address, session)

    const { items: orders } = await ask('GET', '/api/orders/list?marketplace=all&period=all&ids_only=true')
    times.figures = await several(async (turn) => {
      await ask('PATCH', `/api/orders/${orders[turn].id}/crm-note`, { note: `${turn}` })
      return timed(() => ask('GET', '/api/kpi?period=30d'))
    })
    const order_pks = orders.map(({ id }) => id)
    times.status = await timed(() => ask('POST', '/api/orders/bulk-status', { order_pks, status: 'received' }))

    const numbers = (count) => Array.from({ length: count }, (_, place) => place)
    const goods = numbers(6_000).map((place) => `NEW-${place};Кошик ${place};${100 + place};7`)
    let isOver = false
    const waits = []
    const meanwhile = (async () => {
      while (!isOver) waits.push(await timed(() => ask('GET', '/api/auth/me')))
    })()
    times.products = await importing(['Артикул;Назва;Ціна;Кількість', ...goods])
    isOver = true
    await meanwhile
    times.others = Math.max(...waits)
    const sizes = numbers(3_000).map((place) => `SIZED-${Math.floor(place / 5)};Футболка;${38 + (place % 5)};300;4`)
    times.sizes = await importing(['Артикул;Назва;Розмір;Ціна;Кількість', ...sizes])
    return times
  } finally {
    service.kill('SIGKILL')
  }
}

const { status, output } = await build()
if (status !== 0) throw new Error(output)
const work = mkdtempSync(path.join(tmpdir(), 'kordyx-grown-'))
const [small, grown] = ['small', 'grown'].map((name) => path.join(work, name))
try {
  const { service } = await startService(small)
  service.kill()
  await new Promise((resolve) => service.once('exit', resolve))
  cpSync(small, grown, { recursive: true })
  run(process.execPath, ['--import', 'tsx', 'scripts/grown.ts'], { env: { ...process.env, DATA_DIR: grown } })
  const before = await measure(small)
  const after = await measure(grown)
  const seconds = (time) => `${time.toFixed(2)} s`.padStart(9)
  console.log(`${' '.repeat(46)}    small    grown`)
  for (const [key, [what, budget]] of Object.entries(ROWS))
    console.log(
      `${after[key] > budget ? '!' : ' '} ${what.padEnd(44)}${seconds(before[key])}${seconds(after[key])}  (budget ${budget} s)`,
    )
} finally {
  rmSync(work, { recursive: true, force: true })
}
