/*
 * Checks the words a seller sees when a request is refused without a usable message, and that a
 * template lacking a key gets its id as one. Fetch and XMLHttpRequest are replaced by stubs, so
 * nothing leaves the test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { adsDownloadFile, adsErrorText, adsFetchJson, landingFetchJson } from './adsRequests'
import { uploadCreative } from './creativeData'

const upload = () => uploadCreative(new File(['x'], 'film.mp4'), '', () => {})

/** Answers every upload with a page that is no JSON. */
const uploadAnswering = (status: number) =>
  class {
    /**
     * The right-hand side is the parameter of uploadAnswering, not the field itself.
     */
    status = status
    responseText = '<html>'
    upload = {}
    onload = () => {}
    open() {}
    setRequestHeader() {}
    send() {
      // Waits for a microtask, so send returns before the load is reported, as with a real
      // request.
      queueMicrotask(() => this.onload())
    }
  }
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a landing', 429, 'Забагато запитів — спробуйте за хвилину', () => landingFetchJson('/api/ads/settings')],
  ['a landing', 400, 'Помилка', () => landingFetchJson('/api/ads/settings')],
  ['the hub', 429, 'Помилка', () => adsFetchJson('/api/ads/settings')],
  ['a download', 500, 'Не вдалося завантажити', () => adsDownloadFile('/api/ads/settings', 'x.zip')],
  ['an upload', 413, 'Файл завеликий — відео до 95 МБ, фото до 8 МБ', upload],
  ['an upload', 429, 'Не вдалося завантажити', upload],
])('%s refused with %i, without a word, says "%s"', async (_who, status, text, ask) => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async () => new Response(null, { status }))
  vi.stubGlobal('XMLHttpRequest', uploadAnswering(status))
  // A request that succeeds by mistake yields its answer as a string, which fails the comparison
  // instead of passing unnoticed.
  expect(await ask().then(String, adsErrorText)).toBe(text)
})

test('a template without a key is known by its id', async () => {
  vi.stubGlobal('fetch', async () =>
    Response.json({
      items: [
        { id: 'clean', name: 'Чистий' },
        { key: 'bold', id: 7 },
      ],
    }),
  )
  const { items } = await adsFetchJson('/api/ads/templates')
  expect(items.map(({ key }) => key)).toEqual(['clean', 'bold'])
})
