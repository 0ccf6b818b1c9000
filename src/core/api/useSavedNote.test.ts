import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { afterEach, expect, test, vi } from 'vitest'
import type { Note } from './useSavedNote'

afterEach(() => vi.unstubAllGlobals())

/** A browser where user 7 is signed in. */
function makeDevice() {
  const stored: Record<string, string> = Object.create({
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, text: string) => Reflect.set(stored, key, text),
    removeItem: (key: string) => Reflect.deleteProperty(stored, key),
  })
  vi.stubGlobal('localStorage', Object.assign(stored, { kordyx_token: 'own', kordyx_user: '{"id":7}' }))
  return stored
}
/** It knows of earlier pages only what they have left on the device. */
async function openPage(record: Pick<Note, 'read' | 'send'>) {
  vi.resetModules()
  const window = new EventTarget()
  vi.stubGlobal('window', window)
  const { useSavedNote, finishNote, finishLeft } = await import('./useSavedNote')
  const note: Note = { key: 'note:7', title: '', where: '', ...record }
  finishLeft(() => note)
  return {
    async type(text: string) {
      let write = (_text: string) => {}
      const draw = () => {
        write = useSavedNote(note, '').type
      }
      renderToString(createElement(Field, { draw }))
      write(text)
      void finishNote(note)
      await settled()
    },
    close: () => window.dispatchEvent(new Event('pagehide')),
  }
}
function Field({ draw }: { draw: () => void }) {
  draw()
  return null
}
const settled = () => new Promise((done) => setTimeout(done, 20))
const never = () => new Promise<never>(() => {})
async function refuseSession(): Promise<never> {
  const { ApiError } = await import('./failures')
  throw new ApiError(401, '')
}

test.each([
  { when: 'its save is on its way', isSent: true },
  { when: 'nobody has seen yet what stands there now', read: never },
  { when: 'there is no network', onLine: false },
  { when: 'the session has ended', isSignedOut: true },
  { when: 'its save is refused for want of a session', read: refuseSession, isSignedOut: true },
])('a page that closes while $when loses no note', async ({ isSent = false, read, onLine = true, isSignedOut }) => {
  const device = makeDevice()
  const onServer = { text: '' }
  const lastWords = vi.fn()
  const page = await openPage({
    read: read ?? (async () => ({ ...onServer })),
    send: (text, isLast) => (isLast ? lastWords(text) : undefined) ?? never(),
  })
  await page.type('Крихке')
  vi.stubGlobal('navigator', { onLine })
  if (isSignedOut) for (const key of ['kordyx_token', 'kordyx_user']) delete device[key]
  page.close()
  expect(lastWords.mock.calls).toEqual(isSent ? [['Крихке']] : [])

  // What is left is its writer's alone.
  vi.stubGlobal('navigator', { onLine: true })
  for (const id of [8, 7]) {
    Object.assign(device, { kordyx_token: `of ${id}`, kordyx_user: JSON.stringify({ id }) })
    await openPage({
      read: async () => ({ ...onServer }),
      async send(text) {
        onServer.text = text
      },
    })
    await settled()
    expect(onServer.text).toBe(id === 7 && !isSent ? 'Крихке' : '')
  }
})

test('a note that was lost on its way is sent again though its field has gone', async () => {
  vi.useFakeTimers()
  makeDevice()
  let isDown = true
  const sent: string[] = []
  const page = await openPage({
    read: async () => (isDown ? Promise.reject(new TypeError('Failed to fetch')) : { text: '' }),
    send: async (text) => sent.push(text),
  })
  const typed = page.type('Крихке')
  await vi.advanceTimersByTimeAsync(60_000)
  await typed
  expect(sent).toEqual([])
  isDown = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent).toEqual(['Крихке'])
  vi.useRealTimers()
})
