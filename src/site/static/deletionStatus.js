// Written into the static page as it is: it imports nothing.
const LABELS = new Map([
  ['completed', 'Дані видалено / Data deleted'],
  [
    'not_found',
    'Даних цього акаунта в Kordyx не зберігалось — видаляти нічого / No data of this account was stored in Kordyx',
  ],
])
/**
 * One answer for a lost connection, an error status and a reply without a status.
 */
const FAILED = { text: 'Помилка, спробуйте пізніше / Error, try again later' }

const input = document.getElementById('code')
const result = document.getElementById('result')
/**
 * Number of the latest check, by which an older one can tell that it has been overtaken.
 */
let checks = 0

/**
 * 404 is tested before `ok`, since it means an unknown code and not a failure. A status without a
 * label is shown as it came. With 'completed' and a created_at of "2026-10-15T09:30:00Z", the
 * label is followed by " · 2026-10-15".
 */
async function ask(code) {
  const answer = await fetch(`/api/instagram/data-deletion/status?code=${encodeURIComponent(code)}`)
  if (answer.status === 404) return { text: 'Запит із таким кодом не знайдено / No request with this code' }
  if (!answer.ok) return FAILED
  const { status, created_at } = await answer.json()
  if (!status) return FAILED
  return { text: (LABELS.get(status) ?? status) + (created_at ? ` · ${created_at.slice(0, 10)}` : ''), isFound: true }
}

/**
 * The default matters: toggle with `undefined` would flip the class instead of removing it.
 */
function show({ text, isFound = false }) {
  result.textContent = text
  result.classList.toggle('found', isFound)
}

/**
 * If a second check starts while the first is waiting, `checks` is 2 and the first, holding turn
 * 1, drops its outcome. A slow old answer thus cannot replace a newer one.
 */
async function check(code) {
  const turn = ++checks
  show({ text: 'Перевіряємо… / Checking…' })
  const outcome = await ask(code).catch(() => FAILED)
  if (turn === checks) show(outcome)
}

input.form.addEventListener('submit', (event) => {
  event.preventDefault()
  if (input.value.trim()) check(input.value.trim())
})

/**
 * A link with `?code=` fills the field and starts the check without a click.
 */
const given = new URLSearchParams(location.search).get('code')
if (given) {
  input.value = given
  check(given)
}
