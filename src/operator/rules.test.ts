/*
 * Checks small rules of the operator console by table: a row pairs the result of a real function
 * with the value it should give, and one test body compares the two. The rows are worked out while
 * the file loads, so a helper that throws there stops the whole file and not just its own row. A
 * second test passes incomplete profit records through completed and checks the order in which
 * listedUsers puts four users.
 */
import { expect, test } from 'vitest'
import { completed } from '@/core/api/contract'
import { FIRST_VIEW, listedUsers } from './accounts/userList'
import type { AdminUserRecord, ProfitByUser } from './adminUser'
import { describeUserAgent } from './drawers/userAgent'
import { fmtMinutes, isOnline, isPhoneFound } from './format'
import { assistantActionLabel, pageText, toolChips } from './mascot/mascotLabels'
import './operatorContract'
import { leadSourceChips, phoneLink } from './panels/leads'
import { filledTemplate, isFound, tagHue } from './support/inbox'

/**
 * The stamp has no time zone while the clock is in UTC, so on a machine in another zone the row
 * holds only if isOnline reads the stamp as UTC. Negative seconds put the clock before the visit:
 * 119 seconds ahead still counts as online, 120 does not, and after the visit the limit lies
 * between 299 and 300.
 */
const seenAgo = (seconds: number) =>
  isOnline({ last_seen_at: '2026-03-01T10:00:00' }, Date.parse('2026-03-01T10:00:00Z') + seconds * 1_000)
const chipsOf = (source: string) =>
  leadSourceChips({ id: 1, name: '', phone: '', created_at: '', source }, 'contact').map(({ text }) => text)

test.each([
  [[299, 300, -119, -120].map(seenAgo), [true, false, true, false]],
  [[0, 60, 125].map(fmtMinutes), ['0 хв', '1г', '2г 5хв']],
  [['abc', ''].map(tagHue), [35, 95]],
  [['067 123 45 67', '+48 600 100 200'].map(phoneLink), ['tel:+380671234567', 'tel:+48600100200']],
  [chipsOf('джерело: ig · ролик: 12_spring'), ['Instagram', 'ролик 12']],
  [filledTemplate('{ІМʼЯ}, вітаю {name}', ''), 'вітаю {name}'],
  [filledTemplate('{ІМ’Я}, вітаю', 'Олена Бондар'), 'Олена, вітаю'],
  [
    ['067 123-45-67', '067 123-45-68', 'бондар', '12'].map((typed) =>
      isFound({ email: 'shop12345@kordyx.test', full_name: 'Бондар', phone: '+380671234567' }, typed),
    ),
    [true, false, true, true],
  ],
  [['067 123 45 67', null].map((phone) => isPhoneFound(phone, '+380671234567')), [true, false]],
  [describeUserAgent('Mozilla/5.0 (Linux; Android 10; K) Chrome/131.0 Mobile Safari/537'), 'Android 10 · Chrome 131'],
  [
    describeUserAgent('(iPhone; CPU iPhone OS 18_1 like Mac OS X) Version/18.1 Safari/604'),
    'iPhone · iOS 18.1 · Safari 18',
  ],
  [['go_sync_prom', 'ask:а:б'].map(assistantActionLabel), ['перейшов: майданчик не синхронізується', 'питання: а:б']],
  [toolChips('{"kind":"admin_chat"}', true), ['ви від імені Блимаша · у чаті']],
  [toolChips('{broken'), ['пізня відповідь']],
  [['finance', ''].map(pageText), ['на сторінці «Фінанси»', '']],
])('%j', (given, expected) => expect(given).toEqual(expected))

test('a figure that is missing sorts as none', () => {
  const users = [{ id: 1 }, { id: 2, revenue_30d: 5 }, { id: 3, revenue_30d: 0 }, { id: 4, revenue_30d: -2 }]
  // The first one has no profit at all.
  const records = { profit: { 2: {}, 3: { margin_pct: -5 }, 4: { margin_pct: 7 } } }
  const { profit } = completed('GET', '/api/admin/users-profit', records) as { profit: ProfitByUser }
  const sorted = (change: object) =>
    listedUsers(users.map((user) => ({ email: '', full_name: '', ...user })) as AdminUserRecord[], profit, {
      ...FIRST_VIEW,
      ...change,
    }).map(({ id }) => id)
  // User 1 has no revenue and ranks as 0, level with user 3, and the two keep their given order
  // between 5 and -2.
  expect(sorted({ sort: 'revenue' })).toEqual([2, 1, 3, 4])
  expect(sorted({ revenueOrder: 'low' })).toEqual([4, 1, 3, 2])
  // User 2 has a profit record without a margin and stands between 7 and -5. User 1 has no record
  // at all and comes last, even below the negative margin.
  expect(sorted({ sort: 'margin' })).toEqual([4, 2, 3, 1])
})
