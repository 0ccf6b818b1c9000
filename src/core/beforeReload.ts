import { getToken } from './api/browserSession'
import { isAnyOpen } from './api/useWrite'
import { showToast } from './events'
import { storedUser } from './session'
import { readSession, writeSession } from './storage'
import { onlyHere, reloading } from './unsaved'

// What a page that has to load itself anew does for its user. It is here before it is needed, and after the first screen.

reloading.carry = (kept) => {
  // Without a session of its own, the page is kept for a text that belongs to nobody who is signed in now.
  const writer = getToken() && storedUser()?.id
  if (!writer || isAnyOpen() || [...kept.keys()].some((key) => key.startsWith(onlyHere()))) return false
  const carried = JSON.stringify([writer, ...kept])
  writeSession('kx_carried', carried)
  if (readSession('kx_carried') !== carried) return false
  // On a slow network the page stays for a while: what is typed now would be lost, and what is sent would come back.
  document.body.inert = true
  return true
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
  showToast({
    ok: false,
    title: 'Сесія завершилась',
    text: 'Увійдіть у новій вкладці: введене тут лишиться, і його можна буде зберегти.',
  })
