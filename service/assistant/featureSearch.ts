import { FEATURE_ENTRIES } from '@/assistant/featureTable'
import type { FeatureEntry } from '@/core/shell'
import { SAID_AS } from './saidAs'

export type Feature = Omit<FeatureEntry, 'cat' | 'addedAt'>

/** Words that begin alike mean the same, whatever their forms: «скасувати» and «скасування», «чек» and «чеки». */
const stemOf = (word: string) => word.replace(/(?<=.{3})(?:[аеєиіїйоуьюя]+(?:т[иеь])?|[аеіоя][вмх])$/, '').slice(0, 5)
/** «Штрих-код» is written in one word as well. */
const wordsIn = (text: string) =>
  text
    .toLowerCase()
    .replace(/['’ʼ]|(?<=[а-яіїєґ]{3})-(?=[а-яіїєґ]{3})/g, '')
    .match(/[\p{L}\d]{2,}/gu) ?? []

/** Words that mean the same to a seller. */
const SAME = [
  'підключити налаштувати вставити інтеграція подключить',
  'друк друкувати надрукувати роздрукувати',
  'виписати пробити',
  'наклейка етикетка',
  'ттн накладна',
  'співробітник працівник менеджер адміністратор',
  'оновити оновлюються синхронізувати',
  'повернути возврат',
  'прихід прийняти оприбуткувати оприходувати',
  'роль доступ права',
  'сегмент постійний',
  'покупець клієнт',
  'дропшипінг дропер дропшипер',
  'додати створити завести оформити добавити',
  'змінити замінити редагувати поміняти',
  'скасувати відмінити видалити прибрати отменить',
  'надіслати надсилати відправити',
  'замовлення заказ',
  'імпорт завантажити',
  'експорт вивантажити вигрузка скачати',
  'crm срм',
  'чат листування переписка',
  'вказати внести ввести вписати',
  'prom пром',
  'rozetka розетка',
  'kasta каста',
  'olx олх',
  'binotel бінотел',
  'checkbox чекбокс',
  'telegram телеграм',
  'instagram інстаграм',
  'viber вайбер',
  'whatsapp вотсап',
  'monobank монобанк mono моно',
  'sms смс',
  'excel ексель csv',
]
const MEANINGS = new Map(
  SAME.flatMap((line) => wordsIn(line).map((word, _, [first = '']) => [stemOf(word), stemOf(first)])),
)

const FILLERS = new Set(
  wordsIn(
    'для мені мій моя мої моїх можна треба хочу хоче будь ласка щоб або при про якщо чому коли день добрий kordyx прямо зробити як який яка яке які що це таке де куди скільки чи не на до від із зі та за по буде подивитись побачити знайти хто дати поставити сделать как где розділ розділи розділі вручну другий кілька кількох декілька декількох',
  ),
)
const termOf = (word: string) => MEANINGS.get(stemOf(word)) ?? stemOf(word)
/** What a text speaks of. */
export const termsOf = (text: string) =>
  new Set(
    wordsIn(text)
      .filter((word) => !FILLERS.has(word))
      .map(termOf),
  )
/** «Підключити»: what is to be done tells less of what a question is about than what it is done to. */
const IS_DEED = /.{3}(ти|ть|т[иь]с[яь])$/
/** What Kordyx does by itself answers whoever asks for that, and nobody else. */
const IS_BY_ITSELF = /автомат|сценар|правил[ао]/i

/** «Комплекти» of «Комплекти: продали штани окремо», and the buttons that the ways to an entry end with. */
const namesOf = ({ title, where = '' }: FeatureEntry) => [
  title.split(/: | — | \(/)[0] ?? '',
  ...(where.match(/«[^«»]+»(?=[^→]*(;|$))/g) ?? []),
]
const INDEX = FEATURE_ENTRIES.map((entry) => {
  const { title, desc, where = '' } = entry
  return {
    entry,
    isByItself: IS_BY_ITSELF.test(where),
    names: namesOf(entry).map(termsOf),
    title: termsOf(title),
    // What is connected lies with the ФОПи; the other settings are only a place.
    where: termsOf(where.replace(/Налаштування → (?!ФОПи)/g, '')),
    desc: termsOf(desc),
  }
})
type Indexed = (typeof INDEX)[number]
const IN_PASSING = 0.4
const nearness = ({ title, where, desc }: Indexed, term: string) =>
  title.has(term) ? 1 : where.has(term) ? 0.7 : desc.has(term) ? IN_PASSING : 0

interface Asked {
  term: string
  weight: number
}
/** What few entries speak of weighs more than what most do. */
function askedIn(question: string): Asked[] {
  const deeds = new Set(
    wordsIn(question)
      .filter((word) => IS_DEED.test(word))
      .map(termOf),
  )
  return [...termsOf(question)].map((term) => {
    const known = INDEX.filter((one) => nearness(one, term) > 0).length
    const weight = Math.log(INDEX.length / Math.max(0.5, known))
    return { term, weight: deeds.has(term) ? weight / 2 : weight }
  })
}

const sumOf = (asked: readonly Asked[], part: (term: string) => number) =>
  asked.reduce((sum, { term, weight }) => sum + weight * part(term), 0)

/** How much an entry is about what is asked: 0 unless it speaks of much of that, and not only in passing. */
function scoreOf(one: Indexed, asked: readonly Asked[]): number {
  const isNamed = one.names.some((name) => name.size === asked.length && asked.every(({ term }) => name.has(term)))
  // What the menu leads to is found by its own name: «Чати», «Додати товар».
  if (isNamed && one.entry.where?.startsWith('Меню → ')) return Number.POSITIVE_INFINITY
  const known = sumOf(asked, (term) => Math.ceil(nearness(one, term))) / sumOf(asked, () => 1)
  if (known < 0.4 || asked.every(({ term }) => nearness(one, term) <= IN_PASSING)) return 0
  const inName = one.names.map((name) => sumOf(asked, (term) => (name.has(term) ? 1 / name.size : 0)))
  return (sumOf(asked, (term) => nearness(one, term)) + Math.max(...inName) / 2) * known ** 3
}

const PHRASES = SAID_AS.flatMap(([phrases, answer]) => {
  const entry = typeof answer === 'string' ? FEATURE_ENTRIES.find(({ title }) => title.startsWith(answer)) : answer
  return phrases.split(', ').map((phrase) => ({ terms: termsOf(phrase), entry }))
}).sort((one, other) => other.terms.size - one.terms.size)

/** The entry that is most about a question, if any is. */
export function bestFeature(question: string): Feature | undefined {
  const words = termsOf(question)
  const said = PHRASES.find(({ terms }) => [...terms].every((term) => words.has(term)))
  if (said) return said.entry ?? undefined
  const asked = askedIn(question)
  if (asked.length === 0) return
  const isByItself = IS_BY_ITSELF.test(question)
  const scored = INDEX.map((one) => ({
    ...one,
    score: scoreOf(one, asked) / (one.isByItself === isByItself ? 1 : 2),
  }))
  const leads = ({ go }: FeatureEntry) => Number(Boolean(go))
  // Of two equally good entries, the one that gives the answer a button.
  const [best] = scored.sort((one, other) => other.score - one.score || leads(other.entry) - leads(one.entry))
  return best && best.score > 0 ? best.entry : undefined
}

export const featureText = ({ title, desc, where }: Feature) =>
  [title, desc, where && `Де: ${where}`].filter(Boolean).join('\n')
