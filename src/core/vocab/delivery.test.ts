/*
 * Checks the fallbacks for parcel sizes and tracking states.
 */
import { expect, test } from 'vitest'
import { defaultParcelDims, deliveryLabel } from './delivery'

// Numeric strings count as numbers, but a single zero side discards the other two as well.
test.each([
  [{ default_length: 30, default_width: '20', default_height: '15' }, [30, 20, 15]],
  [{ default_length: 30, default_width: 20, default_height: 0 }, [10, 10, 10]],
  [undefined, [10, 10, 10]],
])('the parcel of %o is %o', (settings, dims) => expect(defaultParcelDims(settings)).toEqual(dims))

test('an unknown tracking state reads "Невідомо"', () => expect(deliveryLabel('lost').label).toBe('Невідомо'))
