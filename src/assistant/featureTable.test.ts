/*
 * Checks the real table of features against the rules that the guide relies on: unique titles,
 * starters that exist, sections, order by date and full descriptions. Some expectations are exact,
 * so editing the table can call for new numbers or words here.
 */
import { expect, test } from 'vitest'
import { FEATURE_ENTRIES } from './featureTable'
import { GUIDE_STARTER_TITLES, matchingSections, newestEntries, starterEntries } from './guide/guideSections'

test('a title names one entry, and every starter is there', () => {
  // Titles serve as keys of the rows and as the way to find starters, so two alike would clash.
  expect(new Set(FEATURE_ENTRIES.map(({ title }) => title)).size).toBe(FEATURE_ENTRIES.length)
  expect(starterEntries(FEATURE_ENTRIES)).toHaveLength(GUIDE_STARTER_TITLES.length)
})

test('every entry stands in its section', () => {
  // A blank query matches every entry. The counts follow the order of GUIDE_SECTIONS, so a new
  // entry raises one of them.
  expect(matchingSections(FEATURE_ENTRIES, '  ').map(({ entries }) => entries.length)).toEqual([
    6, 102, 55, 19, 8, 11, 38, 8,
  ])
})

test('the newest come first, equal dates in the order of the table', () => {
  const firstWords = newestEntries(FEATURE_ENTRIES).map(({ title }) => title.split(' ')[0])
  expect(firstWords).toEqual(['Чек', 'Сценарій', 'Ціни', 'Єдиний', 'Вигрузка'])
})

test('every entry is explained in words of its own', () => {
  expect(FEATURE_ENTRIES.filter(({ desc }) => desc.length < 96)).toEqual([])
  expect(new Set(FEATURE_ENTRIES.map(({ desc }) => desc)).size).toBe(FEATURE_ENTRIES.length)
  expect(FEATURE_ENTRIES.filter(({ where }) => !where).map(({ title }) => title)).toEqual(['Повернутись до чернетки'])
})

test('an entry about a setting leads to its section, not to the settings at large', () => {
  const atLarge = FEATURE_ENTRIES.filter(({ go }) => go && 'page' in go && go.page === 'settings')
  expect(atLarge).toEqual([])
})
