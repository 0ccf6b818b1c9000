/*
 * Checks the device line against a fixed moment, so the result doesn't depend on the day of the
 * run.
 */
import { expect, test } from 'vitest'
import { deviceLine } from './devices'

const NOW = Date.parse('2026-03-10T12:00:00Z')
const DEVICE = { id: 1, device: '', user_agent: '', ip: '', ip_count: 1, last_seen_at: '' }

// A time without a zone is read as UTC: 13:00 is 23 hours back, still today. With `+03:00` it is
// 26 hours back, so yesterday.
test.each([
  [{ started_at: '2026-03-09T13:00:00' }, '— · вперше сьогодні'],
  [{ started_at: '2026-03-09T13:00:00+03:00', country: 'JP' }, 'JP · вперше вчора'],
  [
    { started_at: '2026-03-05T11:00:00', os: 'iOS', country: 'UA', ip: '10.0.0.1', ip_count: 3 },
    'iOS · Україна · 10.0.0.1 (+2 IP) · вперше 5д тому',
  ],
])('%j', (known, line) => expect(deviceLine({ ...DEVICE, ...known }, NOW)).toBe(line))
