// Prints how fast the client is, beside the least that the same stack can do and beside our budgets. Judges nobody.
// `npm run bench -- sizes` prints only the table of sizes, which needs no browser; `-- grown` what an account of years
// makes slow.
import { spawn } from 'node:child_process'
import { createReadStream, existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { signIn, startService } from './service.mjs'
import { bin, build, findChromium, run } from './setup.mjs'

if (process.argv[2] === 'grown') process.exit(run('node', ['scripts/benchGrown.mjs']))
run('node', ['scripts/sizes.mjs'])
if (process.argv[2] === 'sizes') process.exit(0)
console.log('\nIn a browser')

const work = mkdtempSync(path.join(tmpdir(), 'kordyx-bench-'))
const chromium = findChromium()
const runs = process.env.RUNS ?? '5'

/** The bare page, with as many made-up orders as it asks for. */
async function serveFloor() {
  const root = path.join(work, 'floor')
  run(bin('vite'), ['build', 'bench/floor', '--outDir', root, '--emptyOutDir', '--logLevel', 'warn'])
  run('node', ['scripts/compress.mjs', root])
  const types = { '.js': 'text/javascript', '.css': 'text/css', '.html': 'text/html; charset=utf-8' }
  const order = (i) => ({
    id: 10_000 + i,
    date: '2026-11-05 10:41',
    buyer: `Олена Ковальчук ${i}`,
    phone: `+38067${1_000_000 + i}`,
    item: 'Термокружка сталева 450 мл',
    qty: (i % 3) + 1,
    price: 450 + i,
    total: 900 + i,
    delivery: 'Нова Пошта, Київ, відділення 12',
    status: 'Новий',
  })
  const server = createServer((request, reply) => {
    const url = new URL(request.url, 'http://floor')
    if (url.pathname.startsWith('/api/')) {
      const orders = Array.from({ length: Number(url.searchParams.get('n') ?? 1) }, (_, i) => order(i))
      reply.setHeader('content-type', 'application/json').end(JSON.stringify(orders))
      return
    }
    const file = path.join(root, url.pathname)
    if (!file.startsWith(root) || !existsSync(`${file}.gz`)) return reply.writeHead(404).end()
    reply.writeHead(200, {
      'content-type': types[path.extname(file)] ?? 'application/octet-stream',
      'content-encoding': 'gzip',
      'cache-control': url.pathname.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    })
    createReadStream(`${file}.gz`).pipe(reply)
  })
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { address: `http://127.0.0.1:${server.address().port}`, close: () => server.close() }
}

async function serveClient() {
  const { status, output } = await build()
  if (status !== 0) throw new Error(output)
  const { address, service } = await startService(path.join(work, 'data'))
  return { address, close: () => service.kill('SIGKILL') }
}

async function signedIn(address, storage) {
  const { token, user } = await signIn(address, 'owner@demo.test')
  const localStorage = Object.entries({ kordyx_token: token, kordyx_user: JSON.stringify(user), ...storage })
  const file = path.join(work, 'storage.json')
  writeFileSync(
    file,
    JSON.stringify({
      cookies: [],
      origins: [{ origin: address, localStorage: localStorage.map(([name, value]) => ({ name, value })) }],
    }),
  )
  return file
}

function measure(url, options) {
  const args = Object.entries({ runs, ...options }).flatMap(([name, value]) => [`--${name}`, String(value)])
  return new Promise((resolve, reject) => {
    const child = spawn(process.execPath, ['bench/measure.mjs', url, ...args], {
      env: { ...process.env, CHROMIUM: chromium },
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    let output = ''
    child.stdout.on('data', (text) => {
      output += text
    })
    child.once('close', (code) =>
      code === 0 ? resolve(JSON.parse(output)) : reject(new Error(`No figures of ${url}`)),
    )
  })
}

/** Printed as it is measured: the whole takes minutes. */
function row(what, figure, budget, unit = '') {
  const rounded = `${Math.round(figure * 100) / 100}${unit}`
  console.log(`${figure > budget ? '!' : ' '} ${what.padEnd(48)}  ${rounded.padStart(9)}  (budget ${budget}${unit})`)
}
const slow = { cpu: 4, net: 'slow4g' }
const ROWS = '.ord-table tr.row'
const CARD = '.kx-op-body section'

const floor = await serveFloor()
/** What the landing's copy for crawlers, which is in every start page, may add. */
const PRERENDERED_KB = 5

const client = await serveClient()
try {
  const signInPage = `${client.address}/?auth=login`
  const form = { selector: 'input[type=password]' }
  const fast = await measure(signInPage, form)
  row('sign-in usable: JavaScript', fast.cold.jsKBUntilVisible, 110, ' kB')
  row('sign-in usable: everything', fast.cold.totalKBUntilVisible, 145 + PRERENDERED_KB, ' kB')
  const slowForm = await measure(signInPage, { ...form, ...slow })
  const slowFloor = await measure(`${floor.address}/signin.html`, { ...form, ...slow })
  row('sign-in usable, slow device and network', slowForm.cold.visible / slowFloor.cold.visible, 1.7, ' ×')

  const storage = await signedIn(client.address, {})
  const orders = `${client.address}/#orders/all`
  const table = { selector: ROWS, storage }
  const floorTable = { selector: 'tbody tr' }
  const next = { click: '[data-nav=stock]', until: '[data-page=stock]' }
  const floorNext = { click: '#next', until: '#second' }
  const first = await measure(orders, { ...table, ...next })
  const bare = await measure(`${floor.address}/orders.html`, { ...floorTable, ...floorNext })
  row('50 orders: JavaScript', first.cold.jsKBUntilVisible, 200, ' kB')
  row('50 orders: everything', first.cold.totalKBUntilVisible, 260 + PRERENDERED_KB, ' kB')
  row('50 orders: requests', first.cold.requestsUntilVisible, 15)
  row('50 orders visible', first.cold.visible / bare.cold.visible, 2.2, ' ×')
  row('next screen', first.screen.ms / bare.screen.ms, 2, ' ×')
  row('next screen: files', first.screen.files, 12)
  row('second visit: files fetched again', first.warm.files, 0)
  const overview = await measure(`${client.address}/#overview/all`, { selector: '.ov-main .ov-figure', storage })
  row('overview: JavaScript with the shell', overview.cold.jsKBUntilVisible, 200, ' kB')
  const card = await measure(orders, { ...table, click: `${ROWS} .ord-no`, until: CARD, answer: '/api/orders/\\d+$' })
  row(`a card after its answer (${card.screen.ms} ms after the click)`, card.screen.afterAnswer, 100, ' ms')
  const firstSlow = await measure(orders, { ...table, ...next, ...slow })
  const bareSlow = await measure(`${floor.address}/orders.html`, { ...floorTable, ...floorNext, ...slow })
  row('50 orders visible, slow', firstSlow.cold.visible / bareSlow.cold.visible, 2.2, ' ×')
  row('next screen, slow', firstSlow.screen.ms / bareSlow.screen.ms, 1.8, ' ×')

  const longStorage = await signedIn(client.address, { orders_page_size: '200' })
  const long = await measure(orders, {
    selector: ROWS,
    storage: longStorage,
    type: '.ord-search input',
    scroll: 'html',
    cpu: 4,
  })
  const bareLong = await measure(`${floor.address}/orders.html?n=30`, { ...floorTable, type: '#filter', cpu: 4 })
  row('200 orders: slowest 5 % of key presses', long.keyToPaint.p95 / bareLong.keyToPaint.p95, 2, ' ×')
  row('200 orders: scroll frames over 33 ms', (100 * long.scrollFrame.over33ms) / long.scrollFrame.count, 1, ' %')
} finally {
  floor.close()
  client.close()
  rmSync(work, { recursive: true, force: true })
}
