import { expect, test, vi } from 'vitest'
import { refreshes } from '@/core/api/reads'
import { branchMeant, streetIn } from './npDirectoryData'
import { extraSenderPoints, npSenderPoints, senderCityRef, sendingAddress } from './npSender'
import { distinctContacts } from './npSettings/contacts'
import { mainSwappedWith } from './npSettings/points'
import { saveSettings } from './npSettings/senderData'

const point = (ref: string, city = 'Київ') => ({
  city_ref: city && `c-${city}`,
  city_name: city,
  warehouse_ref: ref,
  warehouse_name: `№${ref}`,
})

test('the main address comes first; points without a town and its own double are left out', () => {
  const options = npSenderPoints({
    sender_warehouse_ref: '2',
    sender_points: [point('2'), point('7', ''), point('9', 'Львів')],
  })
  expect(options).toEqual([
    { value: '2', warehouseRef: '2', cityRef: '', label: 'Основна адреса (основна)', main: true },
    { value: '9', warehouseRef: '9', cityRef: 'c-Львів', label: 'Львів, №9', main: false },
  ])
  expect(npSenderPoints(undefined)).toEqual([])
})

test('an address of the cabinet is the main one in place of the branch', () => {
  const settings = { sender_address_ref: 'a', sender_warehouse_ref: '2', sender_city_name: 'Київ' }
  expect(npSenderPoints(settings)[0]).toMatchObject({ value: 'a', warehouseRef: '2', label: 'Київ (основна)' })
})

test('the cabinet adds its addresses only when it has several', () => {
  const options = npSenderPoints({ sender_warehouse_ref: '2' })
  expect(extraSenderPoints([{ Ref: 'x' }], options)).toEqual([])
  expect(extraSenderPoints([{ Ref: 'x' }, { Ref: '2' }], options)).toEqual([{ Ref: 'x' }])
})

test('an address that was chosen counts as long as the ФОП that sends has it', () => {
  const options = npSenderPoints({ sender_address_ref: 'a', sender_warehouse_ref: '2', sender_points: [point('9')] })
  const from = (chosen: string | null) => sendingAddress(chosen, options, [{ Ref: 'x' }])
  expect([from(null), from('9'), from('x'), from('of another ФОП')]).toEqual(['a', '9', 'x', 'a'])
})

test.each([
  ['2', ''], // the main address' own town, though it is not known
  ['x', 'c-x'],
  ['y', 'c-main'],
])('the town of %s is «%s»', (ref, city) => {
  const options = npSenderPoints({ sender_warehouse_ref: '2' })
  const extras = [{ Ref: 'x', CityRef: 'c-x' }, { Ref: 'y' }]
  expect(senderCityRef(ref, options, extras, { sender_city_ref: 'c-main' })).toBe(city)
})

test('a person who was entered twice stands once, as the entry that was chosen', () => {
  const people = [
    { Ref: '1', Description: 'Коваль Олена', Phones: '380 67 1' },
    { Ref: '2', Description: 'Бондар Ігор', Phones: '2' },
    { Ref: '3', Description: 'КОВАЛЬ ОЛЕНА ', Phones: '380671' },
  ]
  expect(distinctContacts(people, null).map(({ Ref }) => Ref)).toEqual(['1', '2'])
  expect(distinctContacts(people, '3').map(({ Ref }) => Ref)).toEqual(['3', '2'])
})

test('an extra address and the main one change places', () => {
  const settings = {
    sender_city_ref: 'c-Київ',
    sender_city_name: 'Київ',
    sender_warehouse_ref: '2',
    sender_warehouse_name: '№2',
    sender_address_ref: 'a',
    sender_points: [point('9', 'Львів'), point('5')],
  }
  const changed = mainSwappedWith(settings, point('9', 'Львів'))
  expect(changed).toMatchObject({ sender_warehouse_ref: '9', sender_city_name: 'Львів', sender_address_ref: null })
  expect(changed.sender_points).toEqual([point('5'), point('2')])
  // A save whose answer was lost is sent again.
  expect(mainSwappedWith({ ...settings, ...changed }, point('9', 'Львів'))).toEqual({})
})

test.each([
  ['26', '26'],
  ['№ 26', '26'],
  ['23', undefined], // closed: №230 comes first
  ['Відділення №26: просп. Перемоги, 126', '26'],
  ['від. 23', undefined],
  ['23 відділення', undefined],
  ['відд.26', '26'],
  ['нова пошта 26', '26'],
  ['отделение 26', '26'],
  ['26 отд.', '26'],
  ['почтомат 23', undefined],
  ['хрещатик', '230'],
  ['Віденська 26', '230'],
])('Enter after "%s" takes branch %s', (typed, expected) => {
  const branches = ['230', '126', '26'].map((Ref) => ({ Ref, Description: `Відділення №${Ref} (до 30 кг): вул. 23` }))
  expect(branchMeant(branches, typed)?.Ref).toBe(expected)
})

test.each([
  ['вул. Шевченка, 5, кв. 12', 'Шевченка'],
  ['вулиця Шевченка 5а кв 12', 'Шевченка'],
  ['8 Березня 14/2', '8 Березня'],
  ['Площа Ринок', 'Ринок'],
  ['Вулецька', 'Вулецька'],
])('of "%s" the street %s is looked for', (pasted, street) => expect(streetIn(pasted)).toBe(street))

test('the first steps on the overview know of a chosen sender at once', async () => {
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async () => Response.json({}))
  const told: string[] = []
  refreshes.tell = (addresses) => told.push(...addresses)
  await saveSettings(7, { sender_ref: 'a' })
  expect(told).toContain('/api/onboarding/state')
  refreshes.tell = undefined
  vi.unstubAllGlobals()
})
