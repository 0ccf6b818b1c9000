import { isAnyOpen } from './api/useWrite'
import { showToast } from './events'
import { neverCarried } from './kept'
import { reloading } from './reloading'
import { storedUser } from './session'
import { readSession, readText, writeSession } from './storage'

// What a page that has to load itself anew does for its user. It is here before it is needed, and after the first screen.

reloading.carry = (kept) => {
  const { writer } = reloading
  // The next page would drop what is not its user's. An operator who acted as somebody gets his own session back.
  const isSignedIn = readText('kordyx_token') || readText('kordyx_token_admin_backup')
  if (!writer || (isSignedIn && storedUser()?.id !== writer)) return false
  if (isAnyOpen() || [...kept.keys()].some((key) => key.startsWith(neverCarried()))) return false
  const carried = JSON.stringify([writer, ...kept])
  writeSession('kx_carried', carried)
  return readSession('kx_carried') === carried
}
const NEW_VERSION = 'Вийшла нова версія. Збережіть те, що почали, і перезавантажте сторінку.'
reloading.newVersion = NEW_VERSION

const TELL_GAP = 60_000
let toldAt = Number.NEGATIVE_INFINITY
/** Many parts fail at once: one notice stands for all. */
reloading.tellMissingPart = (problem) => {
  if (Date.now() - toldAt < TELL_GAP) return
  toldAt = Date.now()
  const isReplaced = problem instanceof Error && problem.message === NEW_VERSION
  const text = isReplaced ? NEW_VERSION : 'Вона зʼявиться, щойно буде звʼязок.'
  showToast({ ok: false, title: 'Частина сторінки не завантажилася', text })
}
reloading.tellSessionOver = () =>
  !readText('kordyx_token') &&
  showToast({
    ok: false,
    title: 'Сесія завершилась',
    text: 'Увійдіть у новій вкладці: введене тут лишиться, і його можна буде зберегти.',
  })
