import { expect, test } from 'vitest'
import { carrierChoice, likelyType } from './carrierChoice'

test.each([
  // marketplace, delivery name, service id → way
  ['epicentr', 'Міст-Епіцентр', null, 'epicentr_cabinet'],
  ['epicentr', 'Нова Пошта', null, 'nova_poshta'],
  ['rozetka', 'Нова Пошта', 1, 'rozetka_delivery'],
  ['rozetka', 'Нова Пошта', 5, 'nova_poshta'],
  ['rozetka', 'Meest ПОШТА', 5, 'meest_by_rozetka'],
  ['rozetka', '', 5, 'rozetka_delivery'],
  ['rozetka', 'Укрпошта', 5, 'ukrposhta'],
  ['kasta', 'Магазини Rozetka', null, 'rozetka_delivery'],
  ['prom', 'Укрпочта Экспресс', null, 'ukrposhta'],
  ['prom', 'Meest', null, 'meest'],
  ['prom', 'Міст-Експрес', null, 'meest'],
  ['prom', 'Міст', null, 'nova_poshta'],
  ['prom', 'Justin', null, 'nova_poshta'],
  ['rozetka', 'NP_branch', 5, 'rozetka_delivery'],
  ['rozetka', 'NP branch', 5, 'nova_poshta'],
])('%s, «%s», service %s: %s', (marketplace, delivery_service_name, delivery_service_id, way) => {
  expect(carrierChoice({ marketplace, delivery_service_name, delivery_provider: '', delivery_service_id })).toBe(way)
})

test.each([
  ['Укрпошта', '', '', 'ukr_poshta'],
  ['Нова Пошта', '20451234567890', 'meest', 'meest'],
  ['Нова Пошта', '0500100200300', 'ukrposhta', 'ukr_poshta'],
  ['Самовивіз', '', '', ''],
])(
  'a number typed in for «%s», now «%s» of %s, is likely of: %s',
  (delivery_provider, ttn, ttn_delivery_type, type) => {
    expect(likelyType({ ttn, ttn_delivery_type, delivery_provider, delivery_service_name: '' })).toBe(type)
  },
)

test("the channel's own record names Meest", () => {
  const raw = { delivery_provider_data: { provider: 'meest_express' } }
  const order = {
    marketplace: 'prom',
    delivery_service_name: '',
    delivery_provider: 'Пошта',
    delivery_service_id: null,
  }
  expect(carrierChoice({ ...order, raw })).toBe('meest')
})

test.each([
  [{ delivery_option_name: 'Відділення «Нова Пошта»' }, 'nova_poshta_by_rozetka'],
  [{ raw: { delivery_service: { name: 'Нова Пошта' } } }, 'nova_poshta_by_rozetka'],
  [{ delivery_option_name: 'ROZETKA Делівері' }, 'rozetka_delivery'],
  // It holds a word of Nova Poshta's name.
  [{ delivery_provider: 'Meest ПОШТА', delivery_service_id: 5 }, 'meest_by_rozetka'],
])('at Rozetka a buyer chose %j: %s', (chosen, way) => {
  const order = { marketplace: 'rozetka', delivery_service_name: '', delivery_provider: '', delivery_service_id: 1 }
  expect(carrierChoice({ ...order, ...chosen })).toBe(way)
})
