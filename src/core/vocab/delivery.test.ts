import { expect, test } from 'vitest'
import { defaultParcelDims, deliveryLabel, isNovaPoshtaTtn, isRozetkaDeliveryTtn, isTrackableTtn } from './delivery'

test.each([
  ['20450912345678', '', 'prom', true, false, true],
  ['20 4509 1234 5678', '', 'prom', true, false, true],
  ['2045091234567', '', 'prom', false, false, false],
  ['0500012345678', 'Укрпошта', 'prom', true, false, true],
  ['PRM-123456', '', 'rozetka', false, true, false],
  ['UNK123456', 'Розетка', 'prom', false, true, false],
  ['RMP-123456', '', 'rozetka', false, true, true],
  ['RMP-123456', '', 'prom', false, true, false],
  ['', 'Нова Пошта', 'prom', false, false, false],
])('%s of "%s" on %s', (ttn, provider, marketplace, isNp, isRd, isPrinted) => {
  expect(isNovaPoshtaTtn(ttn, provider)).toBe(isNp)
  expect(isRozetkaDeliveryTtn(ttn, provider)).toBe(isRd)
  expect(isTrackableTtn(ttn, provider, marketplace)).toBe(isPrinted)
})

test('the type of a waybill goes before the text of its carrier', () => {
  expect(isRozetkaDeliveryTtn('123456789012', 'Магазини Rozetka', 'ukrposhta')).toBe(false)
  expect(isRozetkaDeliveryTtn('123456789012', 'Магазини Rozetka')).toBe(true)
})

test.each([
  [{ default_length: 30, default_width: '20', default_height: '15' }, [30, 20, 15]],
  [{ default_length: 30, default_width: 20, default_height: 0 }, [10, 10, 10]],
  [undefined, [10, 10, 10]],
])('the parcel of %o is %o', (settings, dims) => expect(defaultParcelDims(settings)).toEqual(dims))

test('an unknown tracking state reads "Невідомо"', () => expect(deliveryLabel('lost').label).toBe('Невідомо'))
