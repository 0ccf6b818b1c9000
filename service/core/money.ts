import { formatSum, formatUah, pluralForm, toHundredths } from '@/core/format'

export { roundedRate } from '@/core/numbers'

/** Hryvnias without what reckoning leaves behind the kopecks, as the screens round them. */
export const rounded = toHundredths

export const sumOf = <T>(list: readonly T[], amountOf: (one: T) => number): number =>
  rounded(list.reduce((sum, one) => sum + amountOf(one), 0))

/** Null as soon as one of the amounts is unknown. */
export function sumIfKnown<T>(list: readonly T[], amountOf: (one: T) => number | null): number | null {
  const amounts = list.map(amountOf)
  return amounts.includes(null) ? null : sumOf(amounts, (amount) => amount ?? 0)
}

/** A sum cut into parts by these weights, equal ones where nothing weighs anything. The parts add up to the kopeck. */
export function splitSum(sum: number, weights: readonly number[]): number[] {
  const isWeighed = weights.some((weight) => weight > 0)
  const shares = weights.map((weight) => (isWeighed ? Math.max(0, weight) : 1))
  const whole = shares.reduce((all, share) => all + share, 0)
  let passed = 0
  let given = 0
  return shares.map((share) => {
    passed += share
    const part = rounded(rounded(sum * (passed / whole)) - given)
    given += part
    return part
  })
}

const ONES =
  ' один два три чотири пʼять шість сім вісім девʼять десять одинадцять дванадцять тринадцять чотирнадцять пʼятнадцять шістнадцять сімнадцять вісімнадцять девʼятнадцять'.split(
    ' ',
  )
const TENS = '  двадцять тридцять сорок пʼятдесят шістдесят сімдесят вісімдесят девʼяносто'.split(' ')
const HUNDREDS = ' сто двісті триста чотириста пʼятсот шістсот сімсот вісімсот девʼятсот'.split(' ')

function belowThousand(number: number, isFeminine: boolean): string[] {
  const rest = number % 100
  const one = rest < 20 ? rest : rest % 10
  const feminine = isFeminine && (one === 1 ? 'одна' : one === 2 ? 'дві' : '')
  return [
    HUNDREDS[Math.floor(number / 100)],
    rest < 20 ? '' : TENS[Math.floor(rest / 10)],
    feminine || ONES[one],
  ].filter((word): word is string => Boolean(word))
}

/** "1 200,50 грн" */
export const shownSum = (sum: number | null): string => formatUah(sum, { unit: 'грн', digits: 'exact' })

/** "1 187 → 831 грн": nothing else tells what goods have cost before. */
export function priceNews(before: readonly number[], now: number): string {
  const others = [...new Set(before)].filter((price) => price !== now).map((price) => formatSum(price))
  return `${others.length > 0 ? `${others.join(', ')} → ` : ''}${shownSum(now)}`
}

/** A sum as documents write it: "Одна тисяча двісті гривень 50 копійок". */
export function amountInWords(sum: number): string {
  const all = Math.round(Math.abs(sum) * 100)
  const whole = Math.floor(all / 100)
  const cents = all % 100
  const [millions, thousands, rest] = [Math.floor(whole / 1e6), Math.floor(whole / 1e3) % 1e3, whole % 1e3]
  const words = [
    ...(millions ? [...belowThousand(millions, false), pluralForm(millions, 'мільйон', 'мільйони', 'мільйонів')] : []),
    ...(thousands ? [...belowThousand(thousands, true), pluralForm(thousands, 'тисяча', 'тисячі', 'тисяч')] : []),
    ...belowThousand(rest, true),
  ]
  const text = words.join(' ') || 'нуль'
  return `${text[0]?.toUpperCase()}${text.slice(1)} ${pluralForm(whole, 'гривня', 'гривні', 'гривень')} ${String(cents).padStart(2, '0')} ${pluralForm(cents, 'копійка', 'копійки', 'копійок')}`
}
