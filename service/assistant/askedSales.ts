/*
 * Reads a Ukrainian question about sales into days, channels and shops, and returns functions that
 * fetch the matching sold lines and expenses. The period is found first and its words are cut out;
 * each word left must then be a common sales word, a channel or a shop's name. One unknown word
 * gives null, so that a total is not passed off as the answer to a narrower question. The same
 * table of periods also serves to carry an earlier question over to other days.
 */
import { MONTHS_GENITIVE } from '@/core/dayTexts'
import { pluralUk } from '@/core/format'
import { CONNECTED_KEYS, channelLabel } from '@/core/vocab/channels'
import { addDays, kyivDay } from '../core/days'
import { sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { expenseShares } from '../finance/expenseFacts'
import { countedRange, type DayRange, isPermitted, isShown, lastDays, permittedLines } from '../finance/reportScope'
import type { SoldLine } from '../finance/soldLines'
import { permittedShops } from '../shops/shopFacts'
import { termsOf } from './featureSearch'

interface AskedSales {
  /** «вчора на Prom». */
  words: string
  range: DayRange
  /**
   * It takes its own range, so a caller can read other days under the same channels and shops, as
   * for a comparison.
   */
  linesIn: (range: DayRange) => SoldLine[]
  /** The seller's own expenses for the same. */
  expensesIn: (range: DayRange) => number
}

/** «Листопада», «листопаді», «грудень». */
const monthForms = (day: string) =>
  `${MONTHS_GENITIVE[Number(day.slice(5, 7)) - 1]?.replace(/(ня|ого|а)$/, '')}(ень|н[іяю]|ого|ому|ий|[аі]|)`

/** Of these the first that a question names is meant, else the last. */
function periodsOf(question: string, now: Date): [phrase: RegExp, words: string, range: DayRange][] {
  const today = kyivDay(now)
  const yesterday = addDays(today, -1)
  const month = `${today.slice(0, 7)}-01`
  // The day before the first of this month is the last of the previous one, whatever its length:
  // from 1 January it gives 31 December of the year before.
  const monthBefore = addDays(month, -1)
  const year = Number(today.slice(0, 4))
  const wholeYear = (one: number) => ({ from: `${one}-01-01`, to: `${one}-12-31` })
  // The first month of the quarter: for August, (8 - 1) / 3 rounds down to 2, and 2 * 3 + 1 gives
  // 07.
  const quarter = `${year}-${String(Math.floor((Number(today.slice(5, 7)) - 1) / 3) * 3 + 1).padStart(2, '0')}-01`
  // The number standing before a word in «д», so «за 14 днів» gives 14. Without one it is 1, which
  // keeps the pattern below valid.
  const days = Number(/[1-9]\d{0,2}(?= д)/.exec(question) ?? 1)
  // The usual \b knows only Latin letters, digits and the underscore, so the word's edges are
  // checked by hand for letters of any alphabet.
  const whole = (forms: string) => new RegExp(`(?<!\\p{L})(${forms})(?!\\p{L})`, 'u')
  // Order matters, as the first match wins: «минулого місяця» must be tried before the bare
  // «місяць», which means 30 days. The last pattern matches any text and removes nothing, so a
  // question without a period gets 30 days.
  return [
    [whole('сьогодн\\p{L}+|за день'), 'сьогодні', { from: today, to: today }],
    [whole('[ву]чора\\p{L}*'), 'вчора', { from: yesterday, to: yesterday }],
    [
      whole(`(цей|цього|цьому|поточн\\p{L}+|початку) місяц\\p{L}+|${monthForms(today)}`),
      'цього місяця',
      { from: month, to: today },
    ],
    [
      whole(`(минул|попередн)\\p{L}+ місяц\\p{L}+|${monthForms(monthBefore)}`),
      'минулого місяця',
      { from: `${monthBefore.slice(0, 7)}-01`, to: monthBefore },
    ],
    [
      whole(`(останн\\p{L}+ )?${days} д(ень|н\\p{L}+)`),
      `за ${days} ${pluralUk(days, 'день', 'дні', 'днів')}`,
      lastDays(days, now),
    ],
    [whole('(останн\\p{L}+ )?тиж\\p{L}+'), 'за 7 днів', lastDays(7, now)],
    [
      whole('(цей|цього|цьому|поточн\\p{L}+|початку) (рік|ро[кц]\\p{L})'),
      'цього року',
      { from: `${year}-01-01`, to: today },
    ],
    [
      whole(`торік|(минул|попередн)\\p{L}+ (рік|ро[кц]\\p{L})|${year - 1}( (рік|ро[кц]\\p{L}))?`),
      `за ${year - 1} рік`,
      wholeYear(year - 1),
    ],
    [whole(`${year}( (рік|ро[кц]\\p{L}))?`), `за ${year} рік`, { from: `${year}-01-01`, to: today }],
    [whole('(цей|цього|поточн\\p{L}+) квартал\\p{L}*'), 'цього кварталу', { from: quarter, to: today }],
    [whole('(останн\\p{L}+ )?квартал\\p{L}*'), 'за 90 днів', lastDays(90, now)],
    [whole('(останн\\p{L}+ )?(рік|року)'), 'за рік', lastDays(365, now)],
    [whole('(останн\\p{L}+ )?місяц\\p{L}+'), 'за 30 днів', lastDays(30, now)],
    [/^/, 'за 30 днів', lastDays(30, now)],
  ]
}

/** What is said of all sales alike. */
const COMMON = termsOf(
  `виручка прибуток продажі продати продав продається оборот заробити заробляти замовлення маржа середній чек гроші сума
  загальний загалом разом всього усього взагалі зараз вже ми нас наш наші ваш мене магазин бізнес справи йде йдуть
  був була було були вийшло вийшов маю маємо покажи скажи підкажи порахуй розкажи привіт товар товари штук топ
  найприбутковіший найприбутковіша найкраще найбільше найпопулярніший приносить принести`,
)
/**
 * Cuts the question from the comparing word to its end: «виручка вчора проти позавчора» leaves
 * «виручка вчора», so the second period is not taken for an unknown word.
 */
const COMPARISON = /\s(проти|порівн\p{L}+|ніж)\s.*/u
/**
 * Naming every place narrows nothing, so the phrase is dropped before the remaining words are
 * checked.
 */
const EVERYWHERE = /(?<!\p{L})[ву]сі(х|ма)? (майданчик|фоп|магазин|канал)\p{L}*/gu

/**
 * Both the key and the label are kept as terms, so a channel is recognised by either.
 */
const CHANNEL_NAMES = CONNECTED_KEYS.map((key) => [key, termsOf(`${key} ${channelLabel(key)}`)] as const)
const channelNamed = (word: string) =>
  CHANNEL_NAMES.find(([, names]) => [...termsOf(word)].some((one) => names.has(one)))?.[0]

/** «Лиса» is a short name's form, «листопад» is not. */
const isFormOf = (word: string, name: string) =>
  name.length > 3
    ? word.startsWith(name.replace(/[аеєиіїйоуьюя]+$/, ''))
    : name.length === 3 && name !== 'фоп' && word.startsWith(name) && word.length < 6
/**
 * A part of a shop's name that is also a channel's name is ignored, so naming the channel does not
 * narrow the question to that shop.
 */
const isNameOf = (word: string) => (name: string) => !channelNamed(name) && isFormOf(word, name)

const periodIn = (question: string, now: Date) => periodsOf(question, now).find(([phrase]) => phrase.test(question))
/**
 * Small linking words, and every character that is neither a letter nor a digit.
 */
const FILLERS = /(?<!\p{L})(а|і|й|та|ну|за|в|у|скільки|було)(?!\p{L})|[^\p{L}\d]/gu

/** «А торік?» asks the same of other days: the whole question, where `earlier` was the one before. Null for any other. */
export function askedOfOtherDays(question: string, earlier: string, now: Date): string | null {
  const rest = question.replace(periodIn(question, now)?.[0] ?? '', '').replace(FILLERS, '')
  // Anything left beyond the days makes it a question of its own. The second test turns away text
  // made of fillers alone, such as «а?», which names no days but would still match the default
  // period.
  if (rest || !question.replace(FILLERS, '')) return null
  // The earlier question loses its own days: «а торік?» after «виручка вчора» becomes «а торік?
  // виручка».
  return `${question} ${earlier.replace(periodIn(earlier, now)?.[0] ?? '', '')}`
}

/** The days, channels and ФОПи that a question is about; null where it names anything else, which no total answers. */
export function askedSales(call: RouteCall, question: string): AskedSales | null {
  const asked = question.replace(COMPARISON, '').replace(EVERYWHERE, '')
  const period = periodIn(asked, call.now)
  if (!period) return null
  const [phrase, days, range] = period
  const words = asked.replace(phrase, '').match(/[\p{L}\d]+/gu) ?? []

  const usable = permittedShops(call)
  // One matching word of a shop's name is enough, so the same word may name several shops, and
  // then they are all taken.
  const shopsNamed = (word: string) =>
    usable.filter(({ name }) =>
      name
        .toLowerCase()
        .split(/[^\p{L}]+/u)
        .some(isNameOf(word)),
    )
  // A word with a digit is not common, so a number that the period did not use up makes the whole
  // question unanswerable here.
  const isCommon = (word: string) => !/\d/.test(word) && [...termsOf(word)].every((term) => COMMON.has(term))

  const parts = words.filter((word) => !isCommon(word))
  const channels = new Set(parts.flatMap((word) => channelNamed(word) ?? []))
  const named = new Set(parts.flatMap(shopsNamed))
  // «ФОП» by itself says nothing about which one is meant, so it is accepted only beside a name
  // that was recognised.
  const isKnown = (word: string) =>
    channelNamed(word) || shopsNamed(word).length > 0 || (/^фоп/.test(word) && named.size > 0)
  if (!parts.every(isKnown)) return null

  const chosen = usable.filter(({ id }) => call.isShopShown(id))
  // These are the shops put in brackets after the places. When none is named and every permitted
  // shop is chosen, the list is empty and the brackets are left out.
  const shops = named.size > 0 ? [...named] : chosen.length < usable.length ? chosen : []
  const places = [...channels].map(channelLabel).join(', ')
  // Shops named in the question take the place of the ones chosen on the screen. Several shops or
  // channels widen the answer, while a shop and a channel together must both fit.
  const isAsked = (one: { shop_id: number | null; marketplace: string | null }) =>
    (named.size > 0 ? shops.some(({ id }) => id === one.shop_id) : isShown(call)(one)) &&
    (channels.size === 0 || [...channels].some((key) => key === one.marketplace))
  return {
    words: `${days} на ${places || 'всіх майданчиках'}${shops.length > 0 ? ` (${shops.map(({ name }) => name).join(', ')})` : ''}`,
    range,
    linesIn: (range) => permittedLines(call, range).filter(isAsked),
    // The same test applies to expenses, so once a channel is named, a share without a marketplace
    // drops out of the sum, as does one without a shop when a shop is named.
    expensesIn: (range) => {
      const shares = expenseShares(call, countedRange(call, range)).filter(isPermitted(call)).filter(isAsked)
      return sumOf(shares, ({ amount }) => amount)
    },
  }
}
