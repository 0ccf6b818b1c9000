/*
 * Pins the arithmetic of the gallery: starting slots, wrapping at both ends, and opacity and blur
 * by depth.
 */
import { expect, test } from 'vitest'
import { BLUR, blurAt, FADE, firstSlots, moveSlot, opacityAt } from './motion'

test('the slots are spread around the camera', () => {
  // Slot 8 of 10 starts at 50 / 10 * 8 = 40 with picture 8 % 8 = 0.
  const { x, y, z, picture } = firstSlots(10, 8)[8] ?? {}
  expect([x, y, z, picture]).toEqual([expect.closeTo(5.542), expect.closeTo(0.233), 40, 0])
})

// In the third case 45 + 107 = 152 makes three laps and leaves 2; the picture is (1 + 3 * 10) % 8
// = 7.
test.each([
  [3, { z: 48, picture: 1 }],
  [7, { z: 2, picture: 3 }],
  [107, { z: 2, picture: 7 }],
  [-46, { z: 49, picture: 7 }],
])('moved by %i, a slot keeps the sequence of pictures', (distance, moved) => {
  const slot = { number: 0, x: 0, y: 0, z: 45, picture: 1 }
  moveSlot(slot, distance, 10, 8)
  expect(slot).toMatchObject(moved)
})

test.each([
  [0, 0, 8],
  [7.5, 0.5, 0],
  [15, 1, 0],
  [22, 0, 8],
])('at depth %d the opacity is %d and the blur %d', (z, opacity, blur) => {
  expect([opacityAt(z, FADE), blurAt(z, BLUR)]).toEqual([expect.closeTo(opacity), expect.closeTo(blur)])
})
