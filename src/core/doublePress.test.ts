/*
 * Plays made-up clicks to the guard against double presses, without a browser. The stubbed
 * `window` catches the click listener, so the stubs have to stand before `guardDoublePresses`
 * runs; `hear` then calls it as a browser would. The module keeps the last press from one test to
 * the next, so each test moves the shared clock `now` on before its first click.
 */
import { expect, test, vi } from 'vitest'
import { atFirstClick, guardDoublePresses } from './doublePress'

/**
 * Is `Element` as well, so it passes `instanceof`. For the selector of switches `closest` gives
 * null; for others the button is its own nearest match.
 */
class Button {
  constructor(readonly ariaExpanded: string | null) {}
  closest = (kinds: string) => (kinds.startsWith('[aria-pressed]') ? null : this)
  contains = (other: unknown) => other === this
}
type Click = Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY' | 'pointerType' | 'detail'>

let hear: (click: Click & { target: Button; preventDefault: () => void; stopPropagation: () => void }) => void
vi.stubGlobal('window', {
  addEventListener: (kind: string, handle: typeof hear) => {
    if (kind === 'click') hear = handle
  },
})
vi.stubGlobal('Element', Button)
guardDoublePresses()
let now = 0

interface Second {
  ms?: number
  px?: number
  detail?: number
}
/**
 * The last value tells whether the second click counts. A tap 8 px away after the default 200 ms
 * is within 30 px and 400 ms, so it doesn't; 450 ms or 200 px is too much for a double tap.
 */
const CASES: [string, string, Second, boolean][] = [
  ['a double click counts once', 'mouse', { detail: 2 }, false],
  ['so does a double tap that the browser takes for two', 'touch', { px: 8 }, false],
  ['a second click that the browser does not count to the first one counts', 'mouse', {}, true],
  ['so does a second tap on what has been seen', 'touch', { ms: 450 }, true],
  ['two thumbs count', 'touch', { px: 200 }, true],
  ['a key counts', 'touch', { detail: 0 }, true],
]

/** Clicks twice; tells whether the second click reached the page, and how often the button acted. */
function clickTwice(
  pointerType: string,
  { ms = 200, px = 0, detail = 1 }: Second,
  isStillThere: boolean,
  ariaExpanded: string | null = null,
  times = 2,
) {
  const act = vi.fn()
  const handleClick = atFirstClick(act)
  const button = new Button(ariaExpanded)
  vi.stubGlobal('document', { elementFromPoint: () => isStillThere && button })
  let isHeard = true
  now += 10_000
  const click = (second: Pick<Click, 'timeStamp' | 'clientX' | 'detail'>) => {
    isHeard = true
    hear({
      ...second,
      pointerType,
      clientY: 0,
      target: button,
      preventDefault: () => {},
      stopPropagation: () => (isHeard = false),
    })
    // The guard listens in the capture phase, so a click that it stops never gets to the button.
    if (isHeard) handleClick()
  }
  click({ timeStamp: now, clientX: 0, detail: 1 })
  for (let at = 1; at < times; at++) click({ timeStamp: now + at * ms, clientX: px, detail })
  return { isHeard, times: act.mock.calls.length }
}

test.each(CASES)('%s', (_, pointerType, second, counts) => {
  // A button that stays gets the second half too; it is `atFirstClick` that doesn't act on it.
  expect(clickTwice(pointerType, second, true)).toEqual({ isHeard: true, times: counts ? 2 : 1 })
  expect(clickTwice(pointerType, second, false).isHeard).toBe(counts)
  // What it has unfolded stays unfolded.
  expect(clickTwice(pointerType, second, true, 'true').isHeard).toBe(counts)
})

test('the press on a text is passed on to its box, however late the browser says that it came', () => {
  const box = new Button(null)
  const text = new Button(null)
  const label = Object.assign(new Button(null), { control: box, contains: () => true })
  text.closest = box.closest = () => label
  vi.stubGlobal('document', { elementFromPoint: () => text })
  now += 10_000
  const stopPropagation = vi.fn()
  const tap = (target: Button, timeStamp: number) =>
    hear({
      ...{ target, timeStamp, pointerType: 'touch', detail: 1, clientX: 5, clientY: 5 },
      ...{ preventDefault: () => {}, stopPropagation },
    })
  tap(text, now)
  tap(box, now + 13)
  expect(stopPropagation).not.toHaveBeenCalled()
  // The box's click was not noted, so this tap is measured from the first one: 150 ms, a second
  // half.
  tap(text, now + 150)
  expect(stopPropagation).toHaveBeenCalledOnce()
})

// Of four taps 200 ms apart the second ends a pair and clears the last press, so the third acts
// anew and the fourth doesn't: two in all.
test('a finger that goes on tapping is heard again, not only at its first tap', () => {
  expect(clickTwice('touch', {}, true, null, 4).times).toBe(2)
})
