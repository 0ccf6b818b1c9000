/*
 * Runs the guard for missing bundles and the carrying of typed text against stubbed browser
 * globals, with the real modules behind them. The first test fires the preload event from inside a
 * failing loader and counts reloads and errors. The other two call `carryKept` directly around a
 * write, to see when a text may go along to the next page. Each test imports the modules itself,
 * after the globals are in place.
 */
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Write } from '@/core/api/useWrite'

const reload = vi.fn()
let stored: Record<string, string> = {}
let local: Record<string, string> = {}

// Modules are loaded afresh because `lostChunk` remembers in `isLeaving` that a reload has begun;
// without this, the first case that reloads would decide the later ones.
beforeEach(() => {
  vi.resetModules()
  reload.mockClear()
  stored = {}
  vi.stubGlobal('window', new EventTarget())
  const scripts = [{ src: 'https://kordyx.test/assets/index-old.js' }]
  vi.stubGlobal('document', Object.assign(new EventTarget(), { scripts, body: {} }))
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal('location', { reload })
  local = { kordyx_token: 'own', kordyx_user: '{"id":7}' }
  vi.stubGlobal('localStorage', { getItem: (key: string) => local[key] ?? null, removeItem() {} })
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => {
      stored[key] = value
    },
  })
})

// The loaded build is `assets/index-old.js`. An answer naming `index-new.js` counts as replaced,
// while the same name or a failed fetch does not, so the loader's own error comes through.
test.each([
  // deployed build, running jobs, where something is typed; reloads, what the screen says otherwise
  ['new', 0, '', 1, ''],
  ['old', 0, '', 0, 'no file'],
  ['', 0, '', 0, 'no file'],
  ['new', 1, '', 0, 'Вийшла нова версія'],
  // It goes along, but for what may hold a key or a file.
  ['new', 0, 'new-task', 1, ''],
  ['new', 0, 'here:connect-shop', 0, 'Вийшла нова версія'],
])(
  'a bundle is missing, the server has build "%s", %i jobs run, text waits in "%s"',
  async (build, jobs, typedIn, reloads, problem) => {
    vi.stubGlobal('fetch', async () => {
      if (!build) throw new TypeError('Failed to fetch')
      return new Response(`<script type="module" src="/assets/index-${build}.js"></script>`)
    })
    window.__kxBusy = jobs
    const { restoreKept, writeKept } = await import('@/core/kept')
    const { hasUnsaved } = await import('@/core/unsaved')
    await import('@/core/beforeReload')
    restoreKept()
    if (typedIn) writeKept(typedIn, 'Добрий день')
    const { guardChunkLoads } = await import('./lostChunk')
    const { loadable } = await import('@/core/loading/loadable')
    guardChunkLoads()
    // The event goes out before the loader throws, so the guard has already handed over its
    // promise when the failure arrives.
    const Part = loadable(async () => {
      window.dispatchEvent(new Event('vite:preloadError'))
      throw new Error('no file')
    })
    const failed = vi.fn()
    // The second round proves that a page already leaving isn't reloaded again, and that a failure
    // without a reload is told each time. The 20 ms let the stubbed fetch and the guard finish.
    for (let time = 0; time < 2; time++) {
      Part.fetch().catch(failed)
      await new Promise((done) => setTimeout(done, 20))
    }
    expect(reload).toHaveBeenCalledTimes(reloads)
    // What waits for the new page shows no error meanwhile.
    expect(failed).toHaveBeenCalledTimes(reloads ? 0 : 2)
    if (problem) expect(failed.mock.calls[0]?.[0].message).toContain(problem)
    // Else the browser would ask whether to leave.
    if (reloads) expect(hasUnsaved()).toBe(false)
    // `undefined` stands for nothing stored at all: either no text was typed, or the carrying was
    // refused.
    expect(stored.kx_carried?.includes('Добрий день')).toBe(typedIn === 'new-task' ? true : undefined)
  },
)

/**
 * A hook runs only while a component is drawn, so this one passes the result out to the test.
 */
function Form({ useWrite, take }: { useWrite: () => Write; take: (writing: Write) => void }) {
  take(useWrite())
  return null
}

test('a text stays on its page while it is sent, and when another account has taken over the session', async () => {
  const { carryKept, restoreKept, writeKept } = await import('@/core/kept')
  const { useWrite } = await import('@/core/api/useWrite')
  await import('@/core/beforeReload')
  let writing: Write | undefined
  renderToString(createElement(Form, { useWrite, take: (own) => (writing = own) }))
  restoreKept()
  writeKept('sms:7', 'Посилка вже їде')

  // `end` becomes the resolver only when `write` calls its function. That has to happen at once:
  // otherwise `end()` below would do nothing and `await sent` would never finish.
  let end = () => {}
  const sent = writing?.write(() => new Promise<void>((done) => (end = done)))
  expect(carryKept()).toBe(false)
  end()
  await sent
  // The text was typed under id 7, and the write is over, so the changed account alone holds it
  // back.
  local.kordyx_user = '{"id":8}'
  expect(carryKept()).toBe(false)
  // An operator's own session is about to come back.
  local = { kordyx_token_admin_backup: 'operators' }
  expect(carryKept()).toBe(false)
  expect(stored.kx_carried).toBeUndefined()
  // Signed out, here or in another tab: its writer finds the text after signing in.
  local = {}
  expect(carryKept()).toBe(true)
  expect(stored.kx_carried).toContain('Посилка вже їде')
})

test('a text whose answer was lost stays on its page, where its writer is told that it may have arrived', async () => {
  const { carryKept, restoreKept, writeKept } = await import('@/core/kept')
  const { ApiError } = await import('@/core/api/failures')
  const { useWrite } = await import('@/core/api/useWrite')
  await import('@/core/beforeReload')
  let writing: Write | undefined
  renderToString(createElement(Form, { useWrite, take: (own) => (writing = own) }))
  restoreKept()
  writeKept('first-message:7', 'Добрий день')
  // The write has ended by the next line, so the lost answer, not a running request, keeps the
  // text here. A rejection passed on by `write` would fail the test.
  await writing?.write(() => Promise.reject(new ApiError(0, 'Немає відповіді')))
  expect(carryKept()).toBe(false)
})
