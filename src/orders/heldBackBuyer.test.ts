import { expect, test } from 'vitest'
import { heldBackText } from './heldBackBuyer'

test.each([
  [{ marketplace: 'epicentr', status: 'new', phone: '' }, true],
  [{ marketplace: 'epicentr', status: 'new', phone: '+380671112233' }, false],
  [{ marketplace: 'epicentr', status: 'confirmed', phone: '' }, false],
  [{ marketplace: 'prom', status: 'pending', phone: '' }, false],
])('%o: its buyer is told later: %s', (order, isLater) => expect(heldBackText(order) !== null).toBe(isLater))
