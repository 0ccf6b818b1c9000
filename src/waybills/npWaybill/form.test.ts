import { describe, expect, test } from 'vitest'
import type { ParcelDims } from '@/core/vocab/delivery'
import type { OrderDetail } from '@/orders/order'
import { isPhoneValid } from '../phone'
import { uncheckedParts } from '../waybillData'
import { isFormReady, type NpForm, startForm, usualParcel, waybillRequest } from './form'
import { withParsed } from './parsed'

const ORDER = {
  id: 5,
  client_first_name: 'Іван',
  client_last_name: 'Покупець',
  phone: '+380501112233',
  amount_total: 1234.6,
  prepaid: 0,
  payment_option_name: 'Пром-оплата',
  np_address: null,
} as OrderDetail
const SETTINGS = {
  sender_ref: 's',
  sender_contact_ref: 'c',
  sender_warehouse_ref: 'w',
  sender_phone: '380671234567',
}
const DOOR = {
  city_ref: 'kyiv',
  city_name: 'Київ',
  street_ref: 'sv',
  street_name: 'вул. Зелена',
  building: '7',
  flat: '',
}
const STOCK = { weight: 1.4, length: 20.4, width: 15.5, height: 0.2, volume_m3: 0.004 }

const requestOf = (order: OrderDetail, change: Partial<NpForm> = {}, dims: ParcelDims = [10, 10, 10]) =>
  waybillRequest({
    form: { ...startForm(order), ...change },
    order,
    settings: SETTINGS,
    sender: { address: 'w', city: 'kyiv' },
    weight: change.weight ?? '0,5',
    dims,
    description: 'Замовлення',
    stock: STOCK,
  })

describe('the form begins', () => {
  test.each([
    [{}, { isDoor: false, cost: '1235', collected: '', name: 'Іван Покупець', phone: '+380501112233' }],
    [{ amount_total: 0 }, { cost: '100' }],
    [{ payment_option_name: 'cod', amount_total: 1000, prepaid: 300 }, { collected: '700' }],
    [{ payment_option_name: 'Оплата при отриманні', amount_total: 1000, prepaid: 1200 }, { collected: '' }],
    [
      { recipient_first_name: 'Оля', recipient_last_name: 'Інша', recipient_phone: '0977' },
      { name: 'Оля Інша', phone: '0977' },
    ],
    [{ np_address: DOOR }, { isDoor: true, doorCity: { ref: 'kyiv', name: 'Київ' }, building: '7' }],
  ])('%j with %j', (order, form) => {
    expect(startForm({ ...ORDER, ...order } as OrderDetail)).toMatchObject(form)
  })

  test('the parcel comes from the goods in stock, else from the settings', () => {
    const goods = { parcel: STOCK, ttn_description: 'Свічка' }
    expect(usualParcel(SETTINGS, goods)).toEqual({ weight: '1.4', dims: [20, 16, 1], description: 'Свічка' })
    expect(usualParcel(SETTINGS, { parcel: { ...STOCK, weight: 0.05 } }).weight).toBe('0.1')
    expect(usualParcel({ default_weight: 2, default_length: 30, default_width: '20', default_height: 15 })).toEqual({
      weight: '2',
      dims: [30, 20, 15],
      description: 'Замовлення',
    })
    expect(usualParcel({})).toEqual({ weight: '0.5', dims: [10, 10, 10], description: 'Замовлення' })
  })
})

describe('the request', () => {
  test('carries the sum to collect in whole hryvnias, or none', () => {
    expect(requestOf(ORDER, { collected: '1 500,50 грн' }).backward_money).toBe(1501)
    expect(requestOf(ORDER, { collected: '' }).backward_money).toBeNull()
  })
  test('an emptied number goes out as null, a blank name as the order’s', () => {
    const request = requestOf(ORDER, { weight: '', seats: '', cost: '', name: ' ' })
    expect(request).toMatchObject({ weight: null, seats_amount: null, cost: null, recipient_name: 'Іван Покупець' })
  })
  test('the volume of the goods holds only for their own box', () => {
    const box = [20, 16, 1] as const
    expect(requestOf(ORDER, {}, box).volume_m3).toBe(0.004)
    expect(requestOf(ORDER, { seats: '2' }, box)).not.toHaveProperty('volume_m3')
    expect(requestOf(ORDER, {}, [20, 16, 2])).not.toHaveProperty('volume_m3')
  })
  test('a person always pays in cash; a firm names its code', () => {
    expect(requestOf(ORDER, { payment: 'NonCash' })).toMatchObject({ payment_method: 'Cash' })
    expect(requestOf(ORDER, { payment: 'NonCash' })).not.toHaveProperty('recipient_edrpou')
    const firm = requestOf(ORDER, { payment: 'NonCash', isFirm: true, edrpou: '14360570' })
    expect(firm).toMatchObject({
      payment_method: 'NonCash',
      recipient_type: 'Organization',
      recipient_edrpou: '14360570',
    })
  })
  test('a typed street takes its settlement along', () => {
    const settlement = { ref: 'kol', name: 'Колочава', area: 'Закарпатська', region: 'Хустський' }
    const request = requestOf(ORDER, {
      isDoor: true,
      doorCity: { ref: '', name: 'с. Колочава', settlement },
      street: { ref: 'manual', name: 'Центральна', shown: 'Центральна' },
      building: ' 4 ',
    })
    expect(request).toMatchObject({
      service_type: 'WarehouseDoors',
      recipient_street_ref: 'manual',
      recipient_street_name: 'Центральна',
      recipient_building: '4',
      door_settlement: settlement,
    })
    expect(request.recipient_city_ref).toBeUndefined()
  })
})

test.each([
  ['0501112233', true],
  ['+38 (050) 111-22-33', true],
  ['501112233', true],
  ['38050111223', false],
  ['', false],
])('the phone «%s» is valid: %s', (phone, isValid) => {
  expect(isPhoneValid(phone)).toBe(isValid)
})

const PLACE = { ref: 'x', name: 'x' }
test.each([
  ['a branch is chosen', { city: PLACE, branch: PLACE }, true],
  ['no branch', { city: PLACE }, false],
  ['a person without a name', { city: PLACE, branch: PLACE, name: '' }, true],
  ['a firm without a name', { city: PLACE, branch: PLACE, name: '', isFirm: true, edrpou: '14360570' }, false],
  ['a firm with a wrong code', { city: PLACE, branch: PLACE, isFirm: true, edrpou: '14360571' }, false],
  ['a courier without a house', { isDoor: true, doorCity: PLACE, street: { ...PLACE, shown: 'x' } }, false],
  ['a courier', { isDoor: true, doorCity: PLACE, street: { ...PLACE, shown: 'x' }, building: '1' }, true],
])('with %s the form is ready: %s', (_what, change: Partial<NpForm>, isReady) => {
  expect(isFormReady({ ...startForm(ORDER), ...change }, SETTINGS)).toBe(isReady)
})

describe('a pasted text', () => {
  const asked = { ...startForm(ORDER), city: { ref: 'lviv', name: 'Львів' }, branch: PLACE }
  test('does not replace what somebody typed while it was read', () => {
    const typed = { ...asked, name: 'Нове Імʼя' }
    const found = { name: 'Зі Тексту', phone: '380671112233' }
    expect(withParsed(typed, found, asked)).toMatchObject({ name: 'Нове Імʼя', phone: '380671112233' })
  })
  test('another town takes the old branch away', () => {
    expect(withParsed(asked, { city_ref: 'kyiv', city_name: 'Київ' }, asked)).toMatchObject({
      city: { ref: 'kyiv', name: 'Київ' },
      branch: null,
    })
  })
  test('brings no branch of its own to a town that somebody chose meanwhile', () => {
    const chosen = { ...asked, city: { ref: 'odesa', name: 'Одеса' }, branch: null }
    const found = { city_ref: 'kyiv', warehouse_ref: 'kyiv-5', warehouse_name: '№5' }
    expect(withParsed(chosen, found, { ...asked, branch: null })).toMatchObject({ city: chosen.city, branch: null })
  })
  test.each([
    [{ city_ref: 'kyiv', warehouse_ref: 'kyiv-5' }, ''],
    [{ city_ref: 'kyiv' }, 'відділення'],
    [{ city_ref: 'kyiv', warehouse_num: '5' }, 'відділення'],
    [{ city_str: 'Жмеринка' }, 'місто'],
  ])('that gave %j leaves to check: %s', (found, expected) => expect(uncheckedParts(found)).toBe(expected))
  test('a town that the directory lacks is searched for', () => {
    expect(withParsed(asked, { city_str: 'Жмеринка', warehouse_num: '3' }, asked)).toMatchObject({
      city: null,
      branch: null,
      cityText: 'Жмеринка',
      branchText: '3',
    })
  })
})
