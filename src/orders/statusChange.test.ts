import { expect, test } from 'vitest'
import { demandOf } from './order'
import { isReady, type StatusDraft, statusChange } from './statusChange'

const draft = (more: Partial<StatusDraft>): StatusDraft => ({
  status: 'canceled',
  reason: '',
  comment: '',
  ttn: '',
  duplicateId: '',
  ...more,
})

test.each([
  ['prom', draft({}), false],
  ['prom', draft({ reason: '__custom__' }), false],
  ['prom', draft({ reason: 'duplicate' }), true],
  ['manual', draft({}), true],
  ['epicentr', draft({ status: 'sent', ttn: '  ' }), false],
  ['epicentr', draft({ status: 'sent', ttn: '20451234567890' }), true],
  ['rozetka', draft({ status: '49' }), false],
  ['rozetka', draft({ status: '49', duplicateId: '896679533' }), true],
  ['rozetka', draft({ status: '26' }), true],
])('%s: %j may be saved: %s', (marketplace, typed, expected) =>
  expect(isReady(demandOf(marketplace, typed.status), typed)).toBe(expected),
)

test('only what the channel asked for is sent; the same status is not sent at all', () => {
  const all = { reason: 'duplicate', comment: ' Вибачте ', ttn: ' 20 45 ', duplicateId: '7' }
  const sent = (marketplace: string, status: string) => statusChange(marketplace, 'new', draft({ ...all, status }))
  expect(sent('prom', 'canceled')).toEqual({ status: 'canceled', reason: 'duplicate', seller_comment: 'Вибачте' })
  expect(sent('epicentr', 'sent')).toEqual({ status: 'sent', ttn: '2045', seller_comment: 'Вибачте' })
  expect(sent('rozetka', '49')).toEqual({ status: '49', duplicate_order_id: '7', seller_comment: 'Вибачте' })
  expect(statusChange('rozetka', 26, draft({ ...all, status: '26' }))).toBeNull()
})
