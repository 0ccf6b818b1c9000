/*
 * Checks how a carrier is told from free text, from a waybill's type and from the form of its
 * number. The tables mostly hold cases where these signs disagree, so they record which one wins.
 */
import { expect, test } from 'vitest'
import { carrierOf, isNovaPoshtaTtn, isPickup, isRozetkaDeliveryTtn, isTrackableTtn } from './carriers'

// Several names share a word such as «пошта», so these rows also guard the order of the carriers:
// «Meest ПОШТА» must stay with Meest.
test.each([
  ['Нова Пошта', 'nova_poshta'],
  ['Поштомат Нової Пошти', 'nova_poshta'],
  ['Відділення Нової Пошти', 'nova_poshta'],
  ['Доставка Новой Почтой', 'nova_poshta'],
  ['НП, відділення №5', 'nova_poshta'],
  ['Укрпошта Експрес', 'ukrposhta'],
  ['Укр. пошта', 'ukrposhta'],
  ['Meest ПОШТА', 'meest'],
  ['Міст-Експрес', 'meest'],
  ['Міст Пошта', 'meest'],
  ['Магазини Rozetka', 'rozetka_delivery'],
  ['Самовивіз', 'other'],
])('the delivery "%s" is carried by %s', (delivery_provider, carrier) => {
  expect(carrierOf({ delivery_provider })).toBe(carrier)
  // The service name has to work alone when the provider is empty.
  expect(carrierOf({ delivery_provider: '', delivery_service_name: delivery_provider })).toBe(carrier)
})

// The word for pickup is not enough: a named carrier or a mention of a branch turns the order back
// into a delivery.
test.each([
  [true, { delivery_provider: 'Самовивіз' }],
  [true, { delivery_provider: '', delivery_address: 'самовивіз, Київ' }],
  [false, { delivery_provider: 'Магазини Rozetka', delivery_address: 'самовивіз' }],
  [false, { delivery_provider: '', delivery_address: 'Київ, самовивіз з відділення №5' }],
  [false, { delivery_provider: 'Нова Пошта', delivery_address: 'Київ, відділення №5' }],
])('the buyer fetches it himself: %s, %j', (isFetched, order) => expect(isPickup(order)).toBe(isFetched))

// A type decides first, except that Nova Poshta's needs a number of 14 digits. MR0123456789 has
// ten, so the text decides and gives Meest. Without a type, twelve digits give Rozetka even beside
// «Нова Пошта», because its record is tried earlier.
test.each([
  // number, type, the order's text → carrier
  ['20450912345678', 'nova_poshta', 'Укрпошта', 'nova_poshta'],
  ['MR0123456789', 'nova_poshta', 'Meest ПОШТА', 'meest'],
  ['RMP-123456789', 'rozetka_delivery', 'Meest ПОШТА', 'rozetka_delivery'],
  ['0500100200300', 'ukr_poshta', 'Нова Пошта', 'ukrposhta'],
  ['0500100200300', 'ukrposhta', 'Нова Пошта', 'ukrposhta'],
  ['123456789012', 'rozetka', '', 'rozetka_delivery'],
  ['20450912345678', 'novaposhta', '', 'nova_poshta'],
  ['1234567', 'justin', 'Нова Пошта', 'other'],
  ['123456789012', '', 'Нова Пошта', 'rozetka_delivery'],
  ['59000000000001', '', '', 'nova_poshta'],
  ['RMP-1', '', '', 'rozetka_delivery'],
])('the waybill %s of type "%s" on an order by "%s" is of %s', (ttn, ttn_delivery_type, delivery_provider, carrier) =>
  expect(carrierOf({ ttn, ttn_delivery_type, delivery_provider })).toBe(carrier),
)

// The last three columns are the answers for Nova Poshta, for Rozetka and for printing. An RMP
// number prints on an order from Rozetka but not on one from Prom, and an empty number fails all
// three.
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
  // The number has no telling prefix, so the type alone refuses it here; without a type the
  // provider's text accepts it.
  expect(isRozetkaDeliveryTtn('123456789012', 'Магазини Rozetka', 'ukrposhta')).toBe(false)
  expect(isRozetkaDeliveryTtn('123456789012', 'Магазини Rozetka')).toBe(true)
})
