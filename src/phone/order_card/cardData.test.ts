import { expect, test, vi } from 'vitest'
import { goesByRozetka } from './cardData'
import type { CardOrder } from './cardRules'

test.each([
  ['Нова Пошта', false],
  ['Магазини Rozetka', true],
])(
  'a press before the whole order is there: a buyer at Rozetka chose %s',
  async (delivery_option_name, isByRozetka) => {
    const row = { id: 7, marketplace: 'rozetka', delivery_service_name: 'Rozetka Delivery', ttn: '' } as CardOrder
    vi.stubGlobal('window', {})
    vi.stubGlobal('localStorage', { getItem: () => null })
    vi.stubGlobal('fetch', async () => Response.json({ ...row, items: [], delivery_option_name }))
    expect(await goesByRozetka(row)).toBe(isByRozetka)
  },
)
