/*
 * Checks that a key is recognised by its beginning despite leading spaces, that a field accepts
 * its own prefix, and that an unknown beginning raises no objection.
 */
import { expect, test } from 'vitest'
import { KEY_PREFIXES } from '@/core/outside'
import { foreignKeyText } from './credentials'

const { rozetka, epicentr, wooKey, wooSecret } = KEY_PREFIXES
test.each([
  ['5c1f0a9be2d74c6f', undefined, null],
  [` ${epicentr}4f1c`, undefined, /Епіцентру/],
  [` ${epicentr}4f1c`, epicentr, null],
  [`${rozetka}77aa`, epicentr, /Розетки/],
  [`${wooSecret}11`, wooKey, /Consumer Secret/],
])('%s pasted into a field of %s', (text, own, says) => {
  says ? expect(foreignKeyText(text, own)).toMatch(says) : expect(foreignKeyText(text, own)).toBeNull()
})
