import { beforeEach, expect, test, vi } from 'vitest'

const reload = vi.fn()
let stored: Record<string, string> = {}

beforeEach(() => {
  vi.resetModules()
  reload.mockClear()
  stored = {}
  vi.stubGlobal('window', new EventTarget())
  const scripts = [{ src: 'https://kordyx.test/assets/index-old.js' }]
  vi.stubGlobal('document', Object.assign(new EventTarget(), { scripts }))
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => {
      stored[key] = value
    },
  })
})

test.each([
  // deployed build, running jobs, something typed; reloads
  ['new', 0, false, 1],
  ['old', 0, false, 0],
  ['', 0, false, 0],
  ['new', 1, false, 0],
  ['new', 0, true, 0],
])(
  'a bundle is missing, the server has build "%s", %i jobs run, typed text %s',
  async (build, jobs, isTyped, reloads) => {
    vi.stubGlobal('fetch', async () => {
      if (!build) throw new TypeError('Failed to fetch')
      return new Response(`<script type="module" src="/assets/index-${build}.js"></script>`)
    })
    window.__kxBusy = jobs
    const { keep } = await import('@/core/unsaved')
    if (isTyped) keep('reply 4', 'Добрий день')
    const { guardChunkLoads } = await import('./lostChunk')
    const { loadable } = await import('@/core/loading/loadable')
    guardChunkLoads()
    const Part = loadable(async () => {
      window.dispatchEvent(new Event('vite:preloadError'))
      throw new Error('no file')
    })
    const failed = vi.fn()
    for (let time = 0; time < 2; time++) {
      Part.fetch().catch(failed)
      await new Promise((done) => setTimeout(done, 20))
    }
    expect(reload).toHaveBeenCalledTimes(reloads)
    // What waits for the new page shows no error meanwhile.
    expect(failed).toHaveBeenCalledTimes(reloads ? 0 : 2)
  },
)
