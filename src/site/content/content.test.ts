/*
 * Checks the site's content tables against each other and against the files in public, then the
 * helpers that order, date, shorten and join texts. The table checks run over the real content, so
 * editing a table can make them fail. The helper checks use small inputs written out here.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { lowerFirstUnlessName } from '../marketing/pageMeta'
import { tourVideoSources } from './films'
import { INTEGRATION_GROUPS } from './integrationGroups'
import { findIntegration, integrationHref } from './integrations'
import { intIcon } from './logos'
import { findModule, MARKETING_MODULES, ORDER_PATH_STEPS } from './modules'
import { fmtDateUa, groupByMonth, monthHeading, newsFrom, shortText } from './news'
import { MARKETING_SEGMENTS } from './segments'

const entries = INTEGRATION_GROUPS.flatMap(({ items }) => items)

test('the tables name only modules, logos and posters that exist', () => {
  const slugs = [
    ...ORDER_PATH_STEPS.map(({ module }) => module),
    ...MARKETING_SEGMENTS.flatMap(({ modules }) => modules),
  ]
  // Comparing the list of bad slugs with an empty one makes a failure print the very names that
  // are wrong. The files below are checked the same way.
  expect(slugs.filter((slug) => !findModule(slug))).toEqual([])
  const posters = [...ORDER_PATH_STEPS, ...MARKETING_MODULES].flatMap(({ video }) =>
    video ? tourVideoSources(video).poster : [],
  )
  // Addresses start with a slash, so "/brands/app/allo.png" is looked up as
  // "public/brands/app/allo.png". The path is relative, so the tests must run from the folder that
  // holds public.
  expect([...entries.map(intIcon), ...posters].filter((address) => !existsSync(`public${address}`))).toEqual([])
})

test('a lead fits a search result as the page’s description', () => {
  // 59 to 119 characters and a closing full stop make 60 to 120 in all. The dot matches no line
  // break, so a lead must also be a single line.
  for (const { lead } of MARKETING_MODULES) expect(lead).toMatch(/^.{59,119}\.$/)
})

test('an integration leads to its own page, to a fixed one, or nowhere', () => {
  // A slug that is not found drops out of the list, which then comes out shorter than expected and
  // fails the test.
  expect(['prom', 'api'].flatMap((slug) => findIntegration(slug) ?? []).map(integrationHref)).toEqual([
    '/integrations/prom',
    '/integration',
  ])
  expect(integrationHref({ d: '', n: '', note: '', slug: 'x' })).toBeUndefined()
  // The soon mark outweighs an address: the entry has an href and still leads nowhere.
  expect(integrationHref({ d: '', n: '', note: '', href: '/x', soon: true })).toBeUndefined()
  expect(findIntegration(undefined)).toBeUndefined()
  expect(intIcon({ d: 'allo.ua' })).toBe('/brands/app/allo.png')
})

test('news is newest first, without what only tells of a gap', () => {
  // "first" has its gap words only after 160 other characters and is kept, while "gap" opens with
  // such words and is dropped. Entries without a date or a title, and null, must be passed over
  // without throwing.
  const news = newsFrom([
    { addedAt: '2026-10-01', title: 'old' },
    { addedAt: '2026-11-06', title: 'first', desc: `${'.'.repeat(160)}не дає списку` },
    { addedAt: '2026-11-06', title: 'second' },
    { addedAt: '2026-12-01', title: 'gap', desc: 'Поки немає товарів' },
    { addedAt: '', title: 'undated' },
    { addedAt: '2026-12-01', title: '' },
    null,
  ])
  // Two entries of the same day keep the order they came in, so "first" stays ahead of "second".
  expect(groupByMonth(news).map(({ key, entries }) => [monthHeading(key), entries.map(({ title }) => title)])).toEqual([
    ['Листопад 2026', ['first', 'second']],
    ['Жовтень 2026', ['old']],
  ])
})

// Only a full year-month-day is read, and the day loses its leading zero. A month alone, a date
// with a time, or no date at all gives an empty string.
test.each([
  ['2026-01-09', '9 січня 2026'],
  ['2026-11', ''],
  ['2026-11-06T10:00', ''],
  [undefined, ''],
])('the date %s reads "%s"', (date, text) => expect(fmtDateUa(date)).toBe(text))

const letters = (count: number) => 'я'.repeat(count)
// The limit is 50. In the second case 45 + 1 + 5 = 51 characters are one too many, so the text
// ends at the blank. In the third that would leave a single letter, so the word is cut and 30
// characters remain before the ellipsis.
test.each([
  ['that fits stays', letters(50), letters(50)],
  ['is cut at its last blank', `${letters(45)} ${letters(5)}`, `${letters(45)}…`],
  ['whose blank is far is cut inside a word', `я ${letters(60)}`, `я ${letters(28)}…`],
])('a text %s', (_, text, short) => expect(shortText(text, 50)).toBe(short))

// Only the first letter may change, so "АТС" keeps its capitals. Texts that open with "Direct" or
// "SMS" come back as they were.
test.each([
  ['Віртуальна АТС', 'віртуальна АТС'],
  ['Пʼять кроків', 'пʼять кроків'],
  ['Direct у Чатах', 'Direct у Чатах'],
  ['SMS покупцям', 'SMS покупцям'],
])('"%s" goes on a sentence as "%s"', (text, lowered) => expect(lowerFirstUnlessName(text)).toBe(lowered))
