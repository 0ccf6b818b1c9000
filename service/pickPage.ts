/**
 * The storekeeper's page: one file without sign-in, for a phone in the warehouse. It shows what `GET /api/pick/<code>`
 * tells, and sends ticks; texts enter it as text only.
 */
export const PICK_PAGE = `<!doctype html>
<html lang="uk">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<meta name="robots" content="noindex">
<meta name="referrer" content="no-referrer">
<title>Список для комірника</title>
<style>
:root { color-scheme: light dark; --page: #f4f4f7; --card: #fff; --text: #17171c; --soft: #70707c; --line: #e4e4ea; --accent: #5b5bd6; --good: #16a34a; --note: #fff6dc; --note-line: #f0d58a }
@media (prefers-color-scheme: dark) { :root { --page: #0e0e12; --card: #1a1a20; --text: #f1f1f4; --soft: #9b9ba8; --line: #2c2c35; --accent: #8b8bf5; --good: #4ade80; --note: #332a12; --note-line: #6b5620 } }
* { box-sizing: border-box }
body { margin: 0; background: var(--page); color: var(--text); font: 16px/1.4 system-ui, sans-serif; -webkit-text-size-adjust: 100% }
header { position: sticky; top: 0; z-index: 1; background: var(--page); border-bottom: 1px solid var(--line); padding: calc(env(safe-area-inset-top) + 12px) 16px 12px }
header > div, main { max-width: 640px; margin: 0 auto }
h1 { margin: 0; font-size: 18px }
#state { color: var(--soft); font-size: 14px }
#bar { height: 4px; margin-top: 8px; border-radius: 2px; background: var(--line); overflow: hidden }
#bar i { display: block; height: 100%; width: 0; background: var(--good); transition: width .25s }
main { padding: 12px 12px calc(env(safe-area-inset-bottom) + 32px) }
.order { background: var(--card); border: 1px solid var(--line); border-radius: 16px; margin-bottom: 12px; overflow: hidden }
.head { padding: 14px 16px 10px }
.ttn { font: 600 19px/1.25 ui-monospace, monospace; letter-spacing: .02em; overflow-wrap: anywhere }
.none { color: var(--soft); font: 500 16px/1.4 inherit }
.about { color: var(--soft); font-size: 14px }
.note { margin: 0 16px 8px; padding: 8px 12px; background: var(--note); border: 1px solid var(--note-line); border-radius: 10px; white-space: pre-wrap; overflow-wrap: anywhere }
label { display: flex; align-items: center; gap: 12px; padding: 10px 16px; border-top: 1px solid var(--line); cursor: pointer }
label img, label .pic { width: 56px; height: 56px; flex: none; border-radius: 10px; object-fit: cover; background: var(--line) }
label span { flex: 1; min-width: 0; overflow-wrap: anywhere }
label small { display: block; color: var(--soft); font: 13px ui-monospace, monospace }
label b { font-size: 20px; white-space: nowrap }
label b.many { color: var(--accent) }
input { width: 26px; height: 26px; flex: none; accent-color: var(--good); margin: 0 }
label:has(input:checked) :is(img, .pic, span) { opacity: .45 }
button { display: block; width: calc(100% - 32px); margin: 12px 16px 16px; min-height: 48px; border: 1px solid var(--line); border-radius: 12px; background: none; color: inherit; font: 600 16px system-ui, sans-serif; cursor: pointer }
.ready button { background: var(--accent); border-color: var(--accent); color: #fff }
@media (prefers-color-scheme: dark) { .ready button { color: #101014 } }
.packed label, .packed .note { display: none }
.packed button { border-color: var(--good); color: var(--good) }
:focus-visible { outline: 3px solid var(--accent); outline-offset: 2px }
#problem { position: fixed; inset: auto 12px calc(env(safe-area-inset-bottom) + 12px); max-width: 616px; margin: auto; padding: 12px 16px; border-radius: 12px; background: #b91c1c; color: #fff }
#problem:empty { display: none }
.empty { text-align: center; color: var(--soft); padding: 48px 16px }
</style>
</head>
<body>
<header><div><h1>Список для комірника</h1><div id="state" aria-live="polite">Завантаження…</div><div id="bar"><i></i></div></div></header>
<main></main>
<div id="problem" role="alert"></div>
<script>
const address = '/api/pick/' + location.pathname.split('/').filter(Boolean).pop()
const main = document.querySelector('main'), state = document.querySelector('#state'), problem = document.querySelector('#problem')
let shown = '', sending = 0
const make = (tag, className, text) => {
  const element = document.createElement(tag)
  if (className) element.className = className
  if (text !== undefined) element.textContent = text
  return element
}
const amount = (number) => String(number).replace('.', ',')
async function ask(path, body) {
  let answer
  try {
    answer = await fetch(address + path, body && { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) })
  } catch {
    throw new Error('Немає звʼязку. Позначку не збережено — спробуйте ще раз.')
  }
  const data = await answer.json().catch(() => ({}))
  if (!answer.ok) throw Object.assign(new Error(data.detail || 'Помилка ' + answer.status), { isOver: [404, 410].includes(answer.status) })
  return data
}
function orderCard(order) {
  const card = make('section', 'order' + (order.packed ? ' packed' : order.items.every((item) => item.taken) ? ' ready' : ''))
  const head = make('div', 'head')
  head.append(make('div', order.ttn ? 'ttn' : 'none', order.ttn || 'ТТН ще немає'))
  head.append(make('div', 'about', [order.carrier, 'Замовлення №' + (order.local_no || order.id), order.mkt_label, amount(order.qty) + '\u00a0шт'].filter(Boolean).join(' · ')))
  card.append(head)
  if (order.note) card.append(make('div', 'note', order.note))
  for (const item of order.items) {
    const row = make('label'), tick = make('input'), name = make('span', '', item.name)
    tick.type = 'checkbox'
    tick.checked = item.taken
    tick.onchange = () => send('/taken', { item: item.id, taken: tick.checked })
    const isPicture = /^(https?:|\\/)/.test(item.image || '')
    const picture = make(isPicture ? 'img' : 'div', 'pic')
    if (isPicture) Object.assign(picture, { src: item.image, alt: '', loading: 'lazy' })
    if (item.sku) name.append(make('small', '', item.sku))
    row.append(tick, picture, name, make('b', item.qty > 1 ? 'many' : '', '×' + amount(item.qty)))
    card.append(row)
  }
  const done = make('button', '', order.packed ? '✓ Запаковано' : 'Запаковано')
  done.type = 'button'
  done.setAttribute('aria-pressed', String(order.packed))
  done.onclick = () => send('/packed', { position: order.position, packed: !order.packed })
  card.append(done)
  return card
}
function show(list) {
  const text = JSON.stringify(list)
  if (text === shown) return
  shown = text
  const packed = list.orders.filter((order) => order.packed).length
  const until = new Date(list.expires_at).toLocaleDateString('uk-UA', { day: 'numeric', month: 'long' })
  state.textContent = 'Запаковано ' + packed + ' з ' + list.orders.length + ' · діє до ' + until
  document.querySelector('#bar i').style.width = list.orders.length ? (100 * packed) / list.orders.length + '%' : '0'
  const place = document.activeElement && [...main.querySelectorAll('input, button')].indexOf(document.activeElement)
  main.replaceChildren(...(list.orders.length ? list.orders.map(orderCard) : [make('p', 'empty', 'Усі замовлення зі списку скасовано.')]))
  if (place >= 0) main.querySelectorAll('input, button')[place]?.focus({ preventScroll: true })
}
function fail(reason) {
  if (!reason.isOver) return (problem.textContent = reason.message)
  clearInterval(poll)
  problem.textContent = ''
  state.textContent = ''
  main.replaceChildren(make('p', 'empty', reason.message))
}
async function read() {
  const before = sending
  try {
    const list = await ask('')
    if (before === sending) show(list)
  } catch (reason) {
    if (reason.isOver || !shown) fail(reason.isOver ? reason : new Error('Не вдалося завантажити список. Пробуємо ще раз…'))
  }
}
async function send(path, body) {
  sending++
  try {
    await ask(path, body)
    problem.textContent = ''
  } catch (reason) {
    fail(reason)
  }
  shown = ''
  await read()
}
const poll = setInterval(() => document.hidden || read(), 15000)
document.addEventListener('visibilitychange', () => document.hidden || read())
read()
</script>
</body>
</html>
`
