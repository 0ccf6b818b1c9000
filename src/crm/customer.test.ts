import { expect, test } from 'vitest'
import { tagMeant } from './customer'

test.each([
  ['чорний список', 'Чорний'],
  [' vip ', 'VIP'],
  [' Опт ', 'Опт'],
])('the typed tag "%s" is %s', (typed, tag) => expect(tagMeant(typed)).toBe(tag))
