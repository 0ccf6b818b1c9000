import type { IncomingHttpHeaders } from 'node:http'
import type { FastifyInstance } from 'fastify'
import { SpecialAnswer } from './answers'
import { Refusal } from './refusal'
import { keyFor } from './secrets'
import { servicePage } from './servicePage'
import { isEntryOpen, ORIGIN } from './settings'

/**
 * The terminal prints an address with a key in it, and a browser that opens it keeps the key. Only there can one read
 * the letters, play the outside world and use the well-known password. Nothing else about a request tells who asks:
 * behind a proxy they all come from this machine.
 */
const entryKey = () => keyFor('entry')

/** Cookies don't tell ports apart: two services on one machine would take each other's away. */
const cookie = () => `kordyx_entry_${keyFor('name of the cookie').slice(0, 8)}=${entryKey()}`

/** An address of this site as the terminal prints it. */
export function withEntryKey(address: string) {
  return isEntryOpen ? address : `${address}?key=${entryKey()}`
}

const COOKIE_RULES = `Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax${ORIGIN.startsWith('https:') ? '; Secure' : ''}`

/** The key leaves the address at once: people copy addresses for others. */
export function takeEntryKeys(app: FastifyInstance) {
  if (isEntryOpen) return
  app.addHook('onRequest', async (request, reply) => {
    const [path, query] = request.url.split('?')
    const rest = new URLSearchParams(query)
    if (rest.get('key') !== entryKey()) return
    rest.delete('key')
    return reply
      .header('set-cookie', `${cookie()}; ${COOKIE_RULES}`)
      .redirect(rest.size > 0 ? `${path}?${rest}` : `${path}`)
  })
}

const HERE = /^(http:\/\/)?(127\.0\.0\.1|localhost|\[::1\])(:\d+)?$/

export function hasEntryKey(headers: IncomingHttpHeaders): boolean {
  if (!isEntryOpen) return (headers.cookie ?? '').split('; ').includes(cookie())
  // Another site could point its own name at this machine, or send a form to it, through the visitor's browser.
  return [headers.host ?? '', headers.origin ?? 'localhost'].every((name) => HERE.test(name))
}

export function needEntryKey(headers: IncomingHttpHeaders) {
  if (hasEntryKey(headers)) return
  const told = 'Спершу відкрийте в цьому браузері адресу з ключем: її показує термінал, де запущено сервіс'
  const page = new SpecialAnswer((reply) => servicePage('Потрібен ключ', `<p>${told}.</p>`).send(reply.code(403)))
  throw new Refusal(403, told, headers.accept?.includes('text/html') ? { answer: page } : {})
}
