#!/usr/bin/env node
// How fast does a single-page application load? Prints one JSON line of medians.
//
//   node measure-spa.mjs URL [--selector CSS] [--runs 5] [--cpu 4] [--net slow4g|none]
//                            [--type CSS] [--scroll CSS] [--click CSS --until CSS [--answer REGEXP]]
//                            [--storage FILE] [--shot FILE] [--settle 500]
//
// --selector  also measure the time until this element is visible (the screen is usable)
// --cpu       slow the main thread down by this factor (default 1)
// --net       slow4g: 1.6 Mbit/s down, 0.75 up, 150 ms for each request (default none)
// --type      also type into this input: time from key press to the end of the next frame
// --scroll    also scroll this element: frame times
// --click     also click this link: time until the element of --until is visible, and what was fetched
// --answer    also the time from the first answer of this address after the click until then
// --storage   Playwright storage state (cookies, localStorage) of a signed-in user
// --shot      save a picture of the settled first screen, to check that it is the right one
//
// Each run has a new browser context (cold cache); then the same page is opened a second
// time in that context (warm cache). The browser can reach only 127.0.0.1 and localhost.
// playwright-core is found from the current directory or NODE_PATH; CHROMIUM names another browser.
import { createRequire } from 'node:module'
import path from 'node:path'
import { parseArgs } from 'node:util'

const { values: o, positionals: [url] } = parseArgs({
  allowPositionals: true,
  options: {
    selector: { type: 'string' }, runs: { type: 'string', default: '5' }, cpu: { type: 'string', default: '1' },
    net: { type: 'string', default: 'none' }, type: { type: 'string' }, scroll: { type: 'string' },
    click: { type: 'string' }, until: { type: 'string' }, answer: { type: 'string' }, storage: { type: 'string' }, settle: { type: 'string', default: '500' }, shot: { type: 'string' },
  },
})
const NETS = {
  none: null,
  slow4g: { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.75e6 / 8 },
}
if (!url || !(o.net in NETS) || !(+o.runs >= 1) || !(+o.cpu >= 1) || !o.click !== !o.until) {
  console.error('usage: node measure-spa.mjs URL [--selector CSS] [--runs 5] [--cpu 4] [--net slow4g|none] (more: see the top of the file)')
  process.exit(2)
}

const require = createRequire(path.join(process.cwd(), 'x.js'))
const load = () => {
  for (const name of ['playwright-core', 'playwright', '@playwright/test']) {
    try { return require(name) } catch (e) { if (e.code !== 'MODULE_NOT_FOUND') throw e }
  }
  console.error('playwright-core not found from here: npm i playwright-core, or set NODE_PATH')
  process.exit(2)
}
const { chromium } = load()

// Runs in the page before its own scripts.
function watch(selector) {
  const m = (window.__spa = { fcp: null, lcp: null, tbt: 0, visible: null, lastLong: 0 })
  const on = (type, f) => new PerformanceObserver(l => l.getEntries().forEach(f)).observe({ type, buffered: true })
  on('paint', e => { if (e.name === 'first-contentful-paint') m.fcp = e.startTime })
  on('largest-contentful-paint', e => { m.lcp = e.startTime })
  on('longtask', e => { m.tbt += Math.max(0, e.duration - 50); m.lastLong = e.startTime + e.duration })
  // Calls f with the time at the end of the first frame in which an element of this selector is visible.
  m.whenVisible = (css, f) => {
    const look = () => {
      for (const el of document.querySelectorAll(css)) {
        const r = el.getBoundingClientRect()
        if (r.width && r.height && el.checkVisibility({ visibilityProperty: true, opacityProperty: true })) {
          const frame = performance.now()
          return m.afterFrame(t => f(t, frame))
        }
      }
      requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  }
  // To be called in an animation frame: calls f with the time when that frame's work is done.
  m.afterFrame = f => {
    const c = new MessageChannel()
    c.port1.onmessage = () => f(performance.now())
    c.port2.postMessage(0)
  }
  // What this very frame has asked for came too late to be waited for.
  if (selector && window === top) m.whenVisible(selector, (t, frame) => Object.assign(m, { visible: t, frame }))
}

async function visit(context, shot) {
  const page = await context.newPage()
  const cdp = await context.newCDPSession(page)
  const reqs = new Map()
  let start = null, lastChange = Date.now()
  const get = id => reqs.get(id) ?? reqs.set(id, { encoded: 0, decoded: 0, open: true }).get(id)
  cdp.on('Network.requestWillBeSent', e => {
    if (!/^https?:/.test(e.request.url) || e.type === 'EventSource') return // an event stream never ends
    start ??= e.timestamp
    lastChange = Date.now()
    Object.assign(get(e.requestId), { url: e.request.url, type: e.type, begun: e.wallTime * 1000 })
  })
  cdp.on('Network.requestServedFromCache', e => { if (reqs.has(e.requestId)) get(e.requestId).cached = true })
  cdp.on('Network.responseReceived', e => {
    if (!reqs.has(e.requestId)) return
    const r = get(e.requestId)
    r.js = /javascript|ecmascript/.test(e.response.mimeType)
    if (e.response.fromDiskCache || e.response.fromPrefetchCache) r.cached = true
  })
  cdp.on('Network.dataReceived', e => { if (reqs.has(e.requestId)) get(e.requestId).decoded += e.dataLength })
  const end = failed => e => {
    if (!reqs.has(e.requestId)) return
    const r = get(e.requestId)
    Object.assign(r, { open: false, failed, end: e.timestamp, encoded: r.cached ? 0 : e.encodedDataLength ?? 0 })
    lastChange = Date.now()
  }
  cdp.on('Network.loadingFinished', end(false))
  cdp.on('Network.loadingFailed', end(true))
  await cdp.send('Network.enable')
  if (NETS[o.net]) await cdp.send('Network.emulateNetworkConditions', NETS[o.net])
  if (+o.cpu > 1) await cdp.send('Emulation.setCPUThrottlingRate', { rate: +o.cpu })
  await page.goto(url, { waitUntil: 'load', timeout: 180_000 })
  if (o.selector) await page.waitForFunction(() => window.__spa.visible !== null, null, { timeout: 180_000 })
  // Settled: no request and no long task for --settle ms (30 s at most, for apps that poll).
  for (const t = Date.now(); Date.now() - t < 30_000;) {
    const open = [...reqs.values()].some(r => r.open)
    const quiet = await page.evaluate(() => performance.now() - window.__spa.lastLong)
    if (!open && Date.now() - lastChange > +o.settle && quiet > +o.settle) break
    await page.waitForTimeout(100)
  }
  const m = await page.evaluate(() => ({ ...window.__spa, origin: performance.timeOrigin, whenVisible: 0, afterFrame: 0 }))
  await cdp.send('HeapProfiler.collectGarbage')
  const heap = (await cdp.send('Runtime.getHeapUsage')).usedSize
  const all = [...reqs.values()], net = all.filter(r => !r.cached && !r.failed), js = all.filter(r => r.js)
  const sum = (list, key) => list.reduce((s, r) => s + r[key], 0) / 1000
  const early = r => m.visible !== null && r.end && (r.end - start) * 1000 <= m.visible
  const result = {
    requests: net.length, failed: all.filter(r => r.failed).length,
    totalKB: sum(net, 'encoded'), jsKB: sum(js, 'encoded'), jsDecodedKB: sum(js, 'decoded'),
    requestsUntilVisible: o.selector ? all.filter(r => r.begun - m.origin <= m.frame).length : null,
    files: net.filter(r => r.type !== 'Document' && !r.url.includes('/api/')).length,
    totalKBUntilVisible: o.selector ? sum(all.filter(early), 'encoded') : null,
    jsKBUntilVisible: o.selector ? sum(js.filter(early), 'encoded') : null,
    fcp: m.fcp, lcp: m.lcp, visible: m.visible, tbt: m.tbt, heapMB: heap / 1e6,
  }
  if (shot) await page.screenshot({ path: shot })
  return { page, result, reqs }
}

// From key press to the end of the frame which shows its effect, for each of 12 key presses.
async function typing(page) {
  await page.evaluate(() => {
    const t = (window.__keys = [])
    let down = 0
    addEventListener('keydown', e => { down = e.timeStamp }, true)
    addEventListener('input', () => requestAnimationFrame(() => window.__spa.afterFrame(now => t.push(now - down))), true)
  })
  await page.focus(o.type)
  for (const key of ['1', '2', 'Backspace', 'Backspace', '3', 'Backspace', 'a', 'Backspace', '0', '1', 'Backspace', 'Backspace']) {
    await page.keyboard.press(key)
    await page.waitForTimeout(250)
  }
  return page.evaluate(() => window.__keys)
}

// From a click on a link to the new screen, whose code may have to be fetched first.
async function clicking({ page, reqs }) {
  const before = new Set(reqs.keys())
  await page.evaluate(css => {
    performance.clearResourceTimings()
    addEventListener('click', e => window.__spa.whenVisible(css, t => { window.__spa.shown = t; window.__spa.screen = t - e.timeStamp }), { capture: true, once: true })
  }, o.until)
  await page.click(o.click)
  await page.waitForFunction(() => window.__spa.screen, null, { timeout: 180_000 })
  const ms = await page.evaluate(() => window.__spa.screen)
  const fetched = [...reqs].filter(([id]) => !before.has(id)).map(([, r]) => r)
  const afterAnswer = o.answer ? await page.evaluate(address =>
    window.__spa.shown - performance.getEntriesByType('resource').find(r => new RegExp(address).test(r.name)).responseEnd, o.answer) : null
  const files = fetched.filter(r => !r.url.includes('/api/')).length
  return { ms, afterAnswer, requests: fetched.length, files, totalKB: fetched.reduce((s, r) => s + r.encoded, 0) / 1000 }
}

// 120 frames with 100 px of scrolling in each.
const scrolling = page => page.evaluate(async css => {
  const el = document.querySelector(css), times = []
  let last = await new Promise(requestAnimationFrame)
  for (let i = 0; i < 120; i++) {
    el.scrollTop += 100
    const now = await new Promise(requestAnimationFrame)
    times.push(now - last)
    last = now
  }
  return times
}, o.scroll)

const at = (list, q) => { const s = list.filter(x => x !== null).sort((a, b) => a - b); return s.length ? s[Math.min(s.length - 1, Math.floor(s.length * q))] : null }
const round = x => (x === null ? null : x < 100 ? Math.round(x * 10) / 10 : Math.round(x))
const medians = list => Object.fromEntries(Object.keys(list[0]).map(k => [k, round(at(list.map(r => r[k]), 0.5))]))

const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM || '/usr/bin/chromium',
  args: ['--no-sandbox', '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost'],
})
try {
  const cold = [], warm = [], keys = [], frames = [], screens = []
  for (let i = 0; i < +o.runs; i++) {
    const context = await browser.newContext({ viewport: { width: 1366, height: 768 }, storageState: o.storage })
    await context.addInitScript(watch, o.selector)
    const first = await visit(context, i === 0 && o.shot)
    cold.push(first.result)
    if (o.type) keys.push(...await typing(first.page))
    if (o.scroll) frames.push(...await scrolling(first.page))
    if (o.click) screens.push(await clicking(first))
    await first.page.close()
    warm.push((await visit(context)).result)
    await context.close()
  }
  const out = { url, runs: +o.runs, cpu: +o.cpu, net: o.net, cold: medians(cold), warm: medians(warm) }
  const spread = cold.map(r => r.visible ?? r.lcp)
  out.visibleMinMax = [round(at(spread, 0)), round(at(spread, 1))]
  if (o.type) out.keyToPaint = { median: round(at(keys, 0.5)), p95: round(at(keys, 0.95)), count: keys.length }
  if (o.scroll) out.scrollFrame = { median: round(at(frames, 0.5)), p95: round(at(frames, 0.95)), max: round(at(frames, 1)), over33ms: frames.filter(t => t > 33.4).length, count: frames.length }
  if (o.click) out.screen = medians(screens)
  console.log(JSON.stringify(out))
} finally {
  await browser.close()
}
