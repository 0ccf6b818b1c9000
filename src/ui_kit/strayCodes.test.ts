/*
 * Replays keys with made-up times through `strayCodes` and compares the codes it reports. `hear`
 * plays the field: it keeps the clock and hands over the text as it stood before each key.
 */
import { expect, test } from 'vitest'
import { strayCodes } from './strayCodes'

/** Each key with the milliseconds since the one before. */
function hear(keys: [key: string, after: number, repeat?: boolean][], isSearch = false) {
  const heard = strayCodes()
  let timeStamp = 1_000
  let text = ''
  return keys.flatMap(([key, after, repeat]) => {
    timeStamp += after
    const found = heard({ key, timeStamp, repeat }, text, isSearch)
    if (key?.length === 1) text += key
    // A null answer adds nothing to the list, so an empty list means that no code was heard.
    return found ?? []
  })
}
const keysOf = (text: string, after: number) => [...text].map((key): [string, number] => [key, after])

test('a code that a scanner types into the field of a price is told from the price', () => {
  const scanned: [string, number][] = [...keysOf('TK-', 8), ['Shift', 8], ...keysOf('450', 8), ['Enter', 8]]
  const again: [string, number][] = [['Enter', 8]]
  // The pause of 700 starts a new code at '4', with '120' before it. The second Enter finds
  // nothing left to report.
  expect(hear([...keysOf('120', 90), ['4', 700], ...keysOf('82000', 8), ['Enter', 8], ...again])).toEqual([
    { code: '482000', before: '120' },
  ])
  expect(hear([...keysOf('12', 90), ['4', 200], ...keysOf('82000', 8), ['Enter', 8]])).toEqual([
    { code: '482000', before: '12' },
  ])
  expect(hear(scanned)).toEqual([{ code: 'TK-450', before: '' }])
  // Two quick signs came before the pause of 200, so 'KR' is kept, while 'M-75' alone is quick
  // enough to prove a scanner.
  expect(hear([...keysOf('KR', 8), ['M', 200], ...keysOf('-75', 8), ['Enter', 8]])).toEqual([
    { code: 'KRM-75', before: '' },
  ])
  expect(hear([...keysOf('1250', 90), ['Enter', 90]])).toEqual([])
  expect(hear([...keysOf('12', 40), ['Enter', 40]])).toEqual([])
})

test('a slow scanner, of which some signs come as a quick hand types, loses none of them in a search', () => {
  const code: [string, number][] = [['4', 700], ['8', 60], ['2', 60], ...keysOf('0451', 45), ['Enter', 45]]
  expect(hear([...keysOf('чаш', 90), ...code], true)).toEqual([{ code: '4820451', before: 'чаш' }])
  const onBusyMachine: [string, number][] = [
    ['4', 700],
    ['8', 94],
    ['2', 38],
    ['0', 79],
    ['5', 52],
    ['Enter', 60],
  ]
  // From '4' to Enter 323 ms pass, less than the 400 allowed for five signs; below, six signs take
  // 660 of 480.
  expect(hear([...keysOf('чаш', 90), ...onBusyMachine], true)).toEqual([{ code: '48205', before: 'чаш' }])
  expect(hear([...keysOf('CHL-16', 110), ['Enter', 110]], true)).toEqual([])
})

test.each<[string, Parameters<typeof hear>[0]]>([
  ['a word that a quick hand rolls over', keysOf('шина', 40)],
  [
    'a key that is held down',
    [['1', 90], ...[400, 30, 30, 30, 30].map((after): [string, number, boolean] => ['0', after, true])],
  ],
  ['what a browser fills in', Array(5).fill([undefined, 1])],
])('%s is no code', (_, keys) => expect(hear([...keys, ['Enter', 20]])).toEqual([]))
