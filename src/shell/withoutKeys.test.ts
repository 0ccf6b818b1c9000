import { expect, test } from 'vitest'
import { withoutKeys } from './withoutKeys'

test.each([
  ['/drop/aB3-x_9#orders', '/drop/***#orders'],
  ['https://kordyx.test/api/drop/aB3/orders?q=1', 'https://kordyx.test/api/drop/***'],
  ['/pay/aB3', '/pay/***'],
  ['/reset-password?token=aB3&x=1', '/reset-password?token=***&x=1'],
  ['/?auth_token=aB3', '/?auth_token=***'],
  ['/#orders/prom', '/#orders/prom'],
])('a failure at %s is reported without its key', (url, reported) => {
  expect(JSON.parse(withoutKeys(JSON.stringify({ url, ms: 5 })))).toEqual({ url: reported, ms: 5 })
})
