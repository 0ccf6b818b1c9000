import { beforeEach, expect, test, vi } from 'vitest'
import { canDo, canSeeBank, canSeePage, firstAllowedPage, hiddenFields } from './rights'

let stored: unknown = null
beforeEach(() => {
  // `stored` is read at the call, so a test may change the record halfway; whatever key is asked
  // for, the same record answers.
  vi.stubGlobal('localStorage', { getItem: () => JSON.stringify(stored) })
})
const member = (permissions: object, more = {}) => {
  // `more` lands beside `permissions`, not inside it, which is where `adshub_beta` belongs.
  stored = { id: 2, is_sub: true, permissions, ...more }
}

test('a member record from before actions existed gets the implied sections and usual actions', () => {
  member({ sections: ['orders', 'stock'] })
  expect(['orders', 'pos', 'stock', 'suppliers'].map((page) => canSeePage(page as 'orders'))).not.toContain(false)
  expect([canDo('ttn'), canDo('settings'), canDo('finance')]).toEqual([true, false, false])
})
test('an empty list of actions allows none and implies no section', () => {
  member({ sections: ['orders', 'stock'], actions: [] })
  // With `actions` present, "orders" no longer brings "pos" along.
  expect([canSeePage('orders'), canSeePage('pos'), canDo('ttn')]).toEqual([true, false, false])
})
test('what needs more than a section', () => {
  member({ sections: ['ads'], actions: ['finance'] })
  expect([canSeePage('adshub'), canSeePage('finance'), canSeePage('pipelines'), canSeePage('settings')]).toEqual([
    false,
    true,
    false,
    true,
  ])
  expect(firstAllowedPage()).toBe('overview')
  member({ sections: ['ads'] }, { adshub_beta: true })
  expect(canSeePage('adshub')).toBe(true)
})
test('figures are hidden from members only', () => {
  member({ sections: [], hide_finance: true })
  expect(hiddenFields().size).toBe(5)
  expect(canSeeBank()).toBe(false)
  // An explicit list outweighs `hide_finance`: empty, it hides nothing, where a missing one hid
  // five fields.
  member({ sections: [], hide_finance: true, hidden_fields: [] })
  expect(hiddenFields().size).toBe(0)
  stored = { is_sub: false, permissions: { sections: [], hide_finance: true } }
  expect(hiddenFields().size).toBe(0)
})
