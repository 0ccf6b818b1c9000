/*
 * Checks which second presses still count, by feeding made-up clicks to the listener that the
 * module adds to `window`.
 */
import { expect, test, vi } from 'vitest'

type Press = Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY' | 'pointerType'>

let press: (press: Press) => void
// Must stand before the import, which is dynamic for this reason: the module adds its listener
// while it loads.
vi.stubGlobal('window', { addEventListener: (_: string, hear: typeof press) => (press = hear) })
const { atFirstClick } = await import('./atFirstClick')
let now = 0

test.each<[string, string, { ms?: number; px?: number; detail?: number }, number]>([
  ['a double click counts once', 'mouse', { detail: 2 }, 1],
  ['so does a double tap that the browser takes for two', 'touch', { px: 8 }, 1],
  ['a second click on what has been seen counts', 'mouse', { ms: 450, detail: 2 }, 2],
  ['two thumbs count', 'touch', { px: 200 }, 2],
  ['a key counts', 'touch', { detail: 0 }, 2],
])('%s', (_, pointerType, { ms = 200, px = 0, detail = 1 }, times) => {
  const act = vi.fn()
  const handleClick = atFirstClick(act)
  // Ten seconds on, so the last press of the case before can't make this first one a second.
  now += 10_000
  press({ pointerType, timeStamp: now, clientX: 0, clientY: 0 })
  handleClick({ detail: 1 })
  press({ pointerType, timeStamp: now + ms, clientX: px, clientY: 0 })
  handleClick({ detail })
  expect(act).toHaveBeenCalledTimes(times)
})
