import { readJson, removeKey, storedKeys, writeJson } from '@/core/storage'
import type { PickMarks, PickPageRecord } from '../pickList'
import { asSent, type Boxes, boxOf, checkPacked, isUnchecked, type PageParcel, parcelsOnPage } from './boxes'
import { askForLostPictures, type DrawnOrder, drawOrder, lookOf, make } from './drawOrder'
import { countMarks, NO_MARKS, readMarks, withMarks, withoutSent } from './marks'

/**
 * The page behind a storekeeper's link. It is one small file without a framework, because it opens in warehouses where
 * the network is poor: what was ticked is kept in the phone until the server has it.
 */
const code = location.pathname.split('/')[2] ?? ''
const address = `/api/pick/${code}`
const KEY = `kx_pick_page:${code}` as const
const POLL_MS = 15_000
const RETRY_MS = 4_000
const PATIENCE_MS = 20_000

const byId = (id: string) => document.getElementById(id) as HTMLElement
const state = byId('state')
const place = byId('orders')
const notice = byId('notice')
const progress = byId('progress') as HTMLProgressElement
const toCheck = byId('to-check')

interface Kept {
  list?: PickPageRecord
  marks?: PickMarks
  boxes?: Boxes
}
for (const key of storedKeys('kx_pick_page:')) {
  const { list: old } = (readJson(key) ?? {}) as Kept
  // A phone's clock may be wrong: the list at hand stays in any case.
  if (key !== KEY && (!old || old.expires_at < new Date().toISOString())) removeKey(key)
}
const stored = readJson(KEY) as Kept | null
let list = stored?.list
let marks = readMarks(stored?.marks)
/** By their orders, those that were packed on this phone: what others do with them since is told. */
let boxes: Boxes = stored?.boxes ?? {}
let isOver = false
const drawn = new Map<number, DrawnOrder>()
/** The parcels, by their first order, into which goods were laid on this phone and that nobody has packed on it. */
const begun = new Set<number>()
let lastTouched: number | undefined
let lastFolded = Number.NEGATIVE_INFINITY

/** What others have packed folds up, and what they have changed unfolds: what is under the finger stays there. */
function show() {
  const touched = drawn.get(lastTouched ?? 0)?.element
  const held = touched ?? document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('.order')
  const topOf = () => held?.getBoundingClientRect().top ?? 0
  const before = topOf()
  draw()
  if (held?.isConnected) window.scrollBy(0, topOf() - before)
}
function draw() {
  if (!list) return
  const { orders, expires_at } = withMarks(list, marks)
  const parcels = parcelsOnPage(orders, begun, boxes)
  for (const [id, { element }] of drawn)
    if (!parcels.some((parcel) => parcel.id === id)) {
      element.remove()
      drawn.delete(id)
    }
  for (const order of parcels) {
    const known = drawn.get(order.id)
    if (known?.look === lookOf(order)) {
      const isFolded = () => known.element.hasAttribute('data-packed')
      const before = isFolded()
      known.tick(order)
      if (isFolded() !== before) lastFolded = performance.now()
    } else {
      const next = drawOrder(order, {
        onTake: (id, isTaken) => take(order.id, id, isTaken),
        onPack: (isPacked) => pack(order, isPacked),
        onSeen() {
          begun.delete(order.id)
          forget(order)
          keep()
          show()
        },
      })
      drawn.set(order.id, next)
      if (known) known.element.replaceWith(next.element)
      else place.append(next.element)
    }
  }
  const toSend = orders.filter(({ canceled }) => !canceled)
  const packed = toSend.filter((order) => order.packed).length
  const until = new Date(expires_at).toLocaleDateString('uk-UA', { day: 'numeric', month: 'long' })
  state.textContent = `Запаковано ${packed} з ${toSend.length} · діє до ${until}`
  progress.value = toSend.length ? packed / toSend.length : 1
  const told = parcels.filter(({ news }) => news)
  toCheck.textContent = told.length > 0 ? `Перевірте: ${told.length}` : ''
  toCheck.onclick = () => drawn.get(told[0]?.id ?? 0)?.element.scrollIntoView({ block: 'center' })
}
function keep() {
  writeJson(KEY, { list, marks, boxes })
}
const forget = ({ orders }: PageParcel) => {
  boxes = Object.fromEntries(Object.entries(boxes).filter(([id]) => !orders.includes(Number(id))))
}

// Ticks ----------------------------------------------------------------------------------------------------------------

function mark(change: Partial<PickMarks>) {
  marks = { packed: { ...marks.packed, ...change.packed }, taken: { ...marks.taken, ...change.taken } }
  keep()
  show()
  navigator.vibrate?.(12)
  plan(200)
}
function take(parcel: number, id: number, isTaken: boolean) {
  lastTouched = parcel
  begun.add(parcel)
  mark({ taken: { [id]: isTaken } })
}

function pack(parcel: PageParcel, isPacked: boolean) {
  const { id, orders } = parcel
  // A packed order folds up, and another one comes under the finger: the tap was not meant for it.
  if (performance.now() - lastFolded < 400) return
  if (!isPacked && !confirm('Зняти позначку «Запаковано»?')) return
  lastTouched = undefined
  begun.delete(id)
  forget(parcel)
  if (isPacked) boxes = { ...boxes, ...Object.fromEntries(orders.map((one) => [one, boxOf(parcel)])) }
  const laidIn = new Set(
    isPacked && list ? withMarks(list, marks).orders.flatMap((one) => (one.packed ? one.id : [])) : [],
  )
  mark({ packed: Object.fromEntries(orders.flatMap((one) => (laidIn.has(one) ? [] : [[one, isPacked]]))) })
  drawn.get(id)?.element.scrollIntoView({ block: 'nearest' })
}

// The server -------------------------------------------------------------------------------------------------------------

let timer: ReturnType<typeof setTimeout> | undefined
let isAsking = false
let patience = new AbortController()
const ANEW = 'asked anew'
function plan(ms: number) {
  clearTimeout(timer)
  if (!isOver) timer = setTimeout(exchange, ms)
}

/** Sends what was ticked, and brings what others did. */
async function exchange() {
  const sent = marks
  // A box that somebody else has packed or changed meanwhile isn't this one: first the list tells of that.
  const isChecked = !isUnchecked(sent, boxes)
  const body = countMarks(sent) > 0 && isChecked ? JSON.stringify(sent) : undefined
  if (isAsking || isOver || (document.hidden && countMarks(sent) === 0)) return
  isAsking = true
  patience = new AbortController()
  const { signal } = patience
  const limit = setTimeout(() => patience.abort(), PATIENCE_MS)
  try {
    const answer = await fetch(address, {
      method: body ? 'POST' : 'GET',
      headers: body ? { 'Content-Type': 'application/json' } : {},
      body,
      signal,
    })
    if (answer.status === 404 || answer.status === 410) return end((await answer.json()).detail)
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
    // What was sent is saved, also where the answer says nothing more.
    const now: PickPageRecord | null = await answer.json().catch(() => null)
    if (!now && !body) throw new Error('No list')
    list = now ?? list
    if (body) marks = withoutSent(marks, sent)
    else if (now) checkMarks(now, sent)
    keep()
    show()
    notice.textContent = ''
    askForLostPictures(place)
    plan(countMarks(marks) > 0 || !now ? 0 : POLL_MS)
  } catch {
    if (signal.reason !== ANEW) tellSilence()
    plan(RETRY_MS)
  } finally {
    clearTimeout(limit)
    isAsking = false
  }
}
function checkMarks({ orders }: PickPageRecord, unsent: PickMarks) {
  const { refused, beaten, ...found } = checkPacked(orders, unsent, boxes)
  boxes = found.boxes
  marks = withoutSent(marks, { packed: refused, taken: {} })
  for (const parcel of beaten) begun.add(parcel)
}
function tellSilence() {
  const waiting = countMarks(marks)
  notice.textContent = !list
    ? 'Немає звʼязку. Список зʼявиться сам, щойно буде мережа.'
    : waiting > 0
      ? `Немає звʼязку. Позначок чекає: ${waiting} — надішлемо самі, нічого не загубиться.`
      : 'Немає звʼязку. Працюйте далі: позначки збережемо в телефоні.'
}
function end(reason: string) {
  isOver = true
  const lost = countMarks(marks)
  place.replaceChildren(make('p', 'over', reason))
  state.textContent = ''
  progress.hidden = true
  notice.textContent = lost > 0 ? `Останні позначки (${lost}) не збереглися — скажіть про них менеджеру.` : ''
  marks = NO_MARKS
  removeKey(KEY)
}

/** A tick made just before the phone was put away; the server may get it twice, and hears the same. */
function flush() {
  if (countMarks(marks) === 0 || !navigator.onLine) return
  const before = boxes
  const sent = asSent(marks, boxes)
  boxes = sent
  keep()
  fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(marks),
    keepalive: true,
  }).catch(() => {
    // On a slow network he may have packed the next box before it fails.
    if (boxes !== sent) return
    boxes = before
    keep()
  })
}
/** What was asked of a network that went away, or before the phone slept, may hang for long. */
function askAnew() {
  patience.abort(ANEW)
  setTimeout(plan, 0, 0) // after the end of the other, which plans a later try
}
window.addEventListener('online', askAnew)
window.addEventListener('pagehide', flush)
document.addEventListener('visibilitychange', () => (document.hidden ? flush() : askAnew()))

show()
plan(0)
// The page itself opens without a network too.
void navigator.serviceWorker?.register('/pick/worker.js').catch(() => {})
