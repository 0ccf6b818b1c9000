import { FEATURE_ENTRIES } from '@/assistant/featureTable'
import type { FeatureEntry } from '@/core/shell'

/** Words without the endings of nouns and adjectives, and without those of verbs, which leave more of a word. */
const NAME =
  /^(.{3,}?)(?:[аяуюіїиеєоьй]|[ая]м|[ая]х|[ая]ми|[оеє]ю|[оеє]м|ох|[ії]в|ей|[ео]ві|[иі][йхм]|ими|ого|ому|ої|ик(?:[аиу]|ом|ів|ам)?|к[аиуо]|кою|ків|кам|ках|ок|ець|ц[яюі]|цем|ців|цям)$/
const DEED =
  /^(.{4,}?)(?:[еа]?нн(?:я|і|ю|ям)|[еа]нь|(?:[аиіяу]|(?<!н))ти|[ую]є|[ую]ють|[ую]єть|[ая]ють|[ая]є|[ая]єть|[иія]ть|[аи](?:в|л[аои])|й?те)$/
const stemOf = (word: string) => {
  const plain = word.replace(/(?<=.{4})с[яь]$/, '')
  const stems = [NAME, DEED].map((ending) => ending.exec(plain)?.[1] ?? plain)
  return stems.sort((one, other) => one.length - other.length)[0] ?? plain
}
/** «Штрих-код» is written in one word as well. */
const wordsIn = (text: string) =>
  text
    .toLowerCase()
    .replace(/['’ʼ]|(?<=[а-яіїєґ]{3})-(?=[а-яіїєґ]{3})/g, '')
    .match(/[\p{L}\d]{2,}/gu) ?? []

/** Words that mean the same to a seller. */
const SAME = [
  'підключити налаштувати вставити інтеграція',
  'друк друкувати друкується надрукувати роздрукувати',
  'співробітник працівник менеджер адміністратор',
  'оновлюються оновити синхронізувати синхронізуються синхронізація',
  'повернути повертати',
  'прихід прийняти',
  'роль доступ права',
  'сегмент постійний',
  'другий кілька кількох декілька',
  'покупець клієнт',
  'дропшипінг дропер дропшипер',
  'додати створити завести поставити',
  'змінити замінити редагувати',
  'імпорт імпортувати завантажити',
  'експорт експортувати вивантажити вигрузка',
  'prom пром',
  'rozetka розетка',
  'telegram телеграм',
  'instagram інстаграм',
  'viber вайбер',
  'monobank монобанк mono моно',
  'sms смс',
  'excel ексель',
]
const MEANINGS = new Map(
  SAME.flatMap((line) => wordsIn(line).map((word, _, [first = '']) => [stemOf(word), stemOf(first)])),
)

const FILLERS = new Set(
  wordsIn(
    'для мені мій моя мої моїх можна треба хочу хоче будь ласка щоб або при про якщо чому коли день добрий kordyx прямо зробити як який яка яке які що це таке де куди скільки чи не на до від із зі та за по буде подивитись побачити знайти',
  ),
)
const termOf = (word: string) => MEANINGS.get(stemOf(word)) ?? stemOf(word)
/** What a text speaks of. */
const termsOf = (text: string) =>
  new Set(
    wordsIn(text)
      .filter((word) => !FILLERS.has(word))
      .map(termOf),
  )
/** «Підключити», «друкується»: what is to be done tells less of what a question is about than what it is done to. */
const IS_DEED = /.{3}(ти|т[иь]с[яь])$/

/** What the menu leads to is found by its own name: «Чати», «Додати товар». */
const NAME_IN_MENU = /^Меню → .*«([^«»]+)»$/
const INDEX = FEATURE_ENTRIES.map((entry) => {
  const { title, desc, where = '' } = entry
  return {
    entry,
    name: termsOf(NAME_IN_MENU.exec(where)?.[1] ?? ''),
    /** «Комплекти» of «Комплекти: продали штани окремо». */
    head: termsOf(title.split(/: | — | \(/)[0] ?? ''),
    title: termsOf(title),
    // What is connected lies with the ФОПи; the other settings are only a place.
    where: termsOf(where.replace(/Налаштування → (?!ФОПи)/g, '')),
    desc: termsOf(desc),
  }
})
type Indexed = (typeof INDEX)[number]
const IN_PASSING = 0.4
const nearness = ({ title, where, desc }: Indexed, term: string) =>
  title.has(term) ? 1 : where.has(term) ? 0.6 : desc.has(term) ? IN_PASSING : 0

interface Asked {
  term: string
  /** What few entries speak of tells more than what most do. */
  weight: number
  /** How much is missed where an entry doesn't speak of it. */
  need: number
}
function askedIn(question: string): Asked[] {
  const deeds = new Set(
    wordsIn(question)
      .filter((word) => IS_DEED.test(word))
      .map(termOf),
  )
  return [...termsOf(question)].map((term) => {
    const known = INDEX.filter((one) => nearness(one, term) > 0).length
    const weight = Math.log(INDEX.length / Math.max(0.5, known))
    return { term, weight, need: deeds.has(term) ? weight / 2 : weight }
  })
}

const sumOf = (asked: readonly Asked[], part: (one: Asked) => number) => asked.reduce((sum, one) => sum + part(one), 0)

/** How much an entry is about what is asked: 0 unless it speaks of at least half of that, and not only in passing. */
function scoreOf(one: Indexed, asked: readonly Asked[]): number {
  if (one.name.size === asked.length && asked.every(({ term }) => one.name.has(term))) return Number.POSITIVE_INFINITY
  const found = asked.filter(({ term }) => nearness(one, term) > 0)
  const known = sumOf(found, ({ need }) => need) / sumOf(asked, ({ need }) => need)
  if (known < 0.5 || found.every(({ term }) => nearness(one, term) === IN_PASSING)) return 0
  const inHead = sumOf(found, ({ term, weight }) => (one.head.has(term) ? weight : 0)) / one.head.size
  return (sumOf(found, ({ term, weight }) => weight * nearness(one, term)) + inHead / 2) * known ** 2
}

/** The entry that is most about a question, if any is. */
export function bestFeature(question: string, isOpen: (entry: FeatureEntry) => boolean = () => true) {
  const asked = askedIn(question)
  if (asked.length === 0) return
  const scored = INDEX.filter(({ entry }) => isOpen(entry)).map((one) => ({ ...one, score: scoreOf(one, asked) }))
  const leads = ({ go }: FeatureEntry) => Number(Boolean(go))
  // Of two equally good entries, the one that gives the answer a button.
  const [best] = scored.sort((one, other) => other.score - one.score || leads(other.entry) - leads(one.entry))
  return best && best.score > 0 ? best.entry : undefined
}

export const featureText = ({ title, desc, where }: FeatureEntry) =>
  [title, desc, where && `Де: ${where}`].filter(Boolean).join('\n')
