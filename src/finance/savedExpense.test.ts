/*
 * Checks which reason, if any, is given for a saved expense that the list of a period lacks.
 */
import { expect, test } from 'vitest'
import { whyUnlisted } from './savedExpense'

/**
 * The range ends on the day that the tests pass as today.
 */
const december = ['2026-12-01', '2026-12-27'] as const
const AS_SET = 'За вашими налаштуваннями аналітика рахує з 15.12.2026'

// An empty `since` sorts before every date, so the range keeps its own start. The monthly expense
// of the 5th falls within December but before the 15th, so the settings are blamed; that of the
// 30th is not due by the 27th.
test.each([
  ['one that the list has', { date: '2026-12-20' }, '2026-12-15', null],
  ['one of another month', { date: '2026-11-05' }, '', 'Вона від 05.11.2026'],
  ['one from before the reports begin', { date: '2026-12-05' }, '2026-12-15', AS_SET],
  ['one that no period would show', { date: '2026-11-05' }, '2026-12-15', AS_SET],
  ['a monthly one, charged before they begin', { date: '2026-10-05', recurring: true }, '2026-12-15', AS_SET],
  ['a monthly one that is charged since', { date: '2026-10-20', recurring: true }, '2026-12-15', null],
  [
    'a monthly one whose day is still to come',
    { date: '2026-10-30', recurring: true },
    '2026-12-15',
    'За обраний період вона не списується',
  ],
] as const)('%s', (_what, expense, since, why) =>
  expect(whyUnlisted({ recurring: false, end_date: null, ...expense }, [...december], since, '2026-12-27')).toBe(why),
)
