import { createHash } from 'node:crypto'
import { beginsWithFirstName } from '@/core/firstNames'
import { soundOf } from '@/core/latin'
import { isPatronymic } from '@/core/personName'
import { matcher } from '@/core/search'
import { carrierInAddress } from '@/core/vocab/carriers'
import { branchNumberIn } from '@/waybills/branchNumber'
import type { NpParsedRecipient } from '@/waybills/waybillsContract'

/** Nova Poshta's directory as this service plays it: real towns and streets, branches that follow from their numbers. */
export interface NpCity {
  ref: string
  name: string
  /** As `plain` makes it, in Ukrainian, and in Russian where it sounds otherwise. */
  sounds: readonly string[]
  /** "м.", "смт", "с." */
  kind: string
  area: string
  /** District, for villages. */
  region: string
  branches: number
  streets: readonly NpStreet[]
}
interface NpStreet {
  ref: string
  kind: string
  name: string
}
interface NpBranch {
  ref: string
  number: number
  isLocker: boolean
  /** As the directory writes it: "Відділення №5 (до 30 кг): вул. …, 12". */
  name: string
  max_kg: number
  takesCash: boolean
  isClosed: boolean
  city: NpCity
}

/** The same text always gets the same ref, of the carrier's own form. */
export function npRef(text: string): string {
  const hash = createHash('md5').update(text).digest('hex')
  return [hash.slice(0, 8), hash.slice(8, 12), hash.slice(12, 16), hash.slice(16, 20), hash.slice(20)].join('-')
}

const street = (town: string, text: string): NpStreet => {
  const gap = text.indexOf(' ')
  return { ref: npRef(`${town}: ${text}`), kind: text.slice(0, gap), name: text.slice(gap + 1) }
}
/** A town is known in whatever letters, and with or without its dash. */
const plain = (text: string) => soundOf(text).replace(/[\s-]+/g, ' ')
const IN_RUSSIAN: Readonly<Record<string, string>> = {
  Київ: 'Киев',
  Львів: 'Львов',
  Дніпро: 'Днепр',
  Харків: 'Харьков',
  Вінниця: 'Винница',
  Запоріжжя: 'Запорожье',
  'Івано-Франківськ': 'Ивано-Франковск',
  Тернопіль: 'Тернополь',
  Чернівці: 'Черновцы',
  'Біла Церква': 'Белая Церковь',
}
const town = (name: string, kind: string, area: string, region: string, branches: number, streets: string): NpCity => ({
  ref: npRef(`${kind} ${name}`),
  name,
  sounds: [name, IN_RUSSIAN[name] ?? []].flat().map(plain),
  kind,
  area,
  region,
  branches,
  streets: streets ? streets.split(', ').map((text) => street(name, text)) : [],
})

const city = (name: string, area: string, streets: string, branches = 45) =>
  town(name, 'м.', area, '', branches, streets)

const NP_CITIES: readonly NpCity[] = [
  city(
    'Київ',
    'Київська',
    'вул. Саксаганського, вул. Хрещатик, просп. Перемоги, вул. Антоновича, вул. Драгоманова, просп. Оболонський, вул. Івана Мазепи, вул. Велика Васильківська, вул. Шевченка, бульв. Лесі Українки, вул. Полярна, просп. Григоренка',
    320,
  ),
  city(
    'Львів',
    'Львівська',
    'вул. Городоцька, вул. Стрийська, просп. Червоної Калини, вул. Шевченка, вул. Наукова, вул. Зелена, просп. Свободи, вул. Личаківська',
  ),
  city(
    'Одеса',
    'Одеська',
    'вул. Дерибасівська, вул. Академіка Корольова, просп. Небесної Сотні, вул. Черняховського, вул. Преображенська, вул. Балківська, просп. Шевченка',
  ),
  city(
    'Дніпро',
    'Дніпропетровська',
    'просп. Яворницького, вул. Робоча, просп. Поля, вул. Калинова, вул. Набережна Перемоги, вул. Титова, вул. Шевченка',
  ),
  city(
    'Харків',
    'Харківська',
    'вул. Сумська, просп. Науки, вул. Полтавський Шлях, просп. Ювілейний, вул. Шевченка, вул. Героїв Праці, вул. Клочківська',
  ),
  city('Вінниця', 'Вінницька', 'вул. Соборна, вул. Келецька, просп. Юності, вул. Пирогова, вул. Київська'),
  city('Запоріжжя', 'Запорізька', 'просп. Соборний, вул. Перемоги, бульв. Шевченка, вул. Незалежної України'),
  city('Полтава', 'Полтавська', 'вул. Пушкарівська, вул. Європейська, вул. Соборності, вул. Шевченка'),
  city(
    'Івано-Франківськ',
    'Івано-Франківська',
    'вул. Галицька, вул. Незалежності, вул. Вовчинецька, вул. Шевченка, вул. Коновальця',
  ),
  city('Тернопіль', 'Тернопільська', 'вул. Руська, вул. Бродівська, просп. Злуки, вул. Шевченка, бульв. Куліша'),
  city('Хмельницький', 'Хмельницька', 'вул. Проскурівська, вул. Зарічанська, вул. Курчатова, вул. Шевченка'),
  city('Черкаси', 'Черкаська', 'бульв. Шевченка, вул. Смілянська, вул. Сумгаїтська, вул. Благовісна'),
  city('Чернівці', 'Чернівецька', 'вул. Головна, вул. Небесної Сотні, просп. Незалежності, вул. Шевченка'),
  city('Луцьк', 'Волинська', 'просп. Волі, вул. Рівненська, просп. Соборності, вул. Шевченка'),
  city('Ужгород', 'Закарпатська', 'вул. Корзо, вул. Собранецька, просп. Свободи, вул. Капушанська'),
  city('Біла Церква', 'Київська', 'вул. Ярослава Мудрого, бульв. Олександрійський, вул. Шевченка'),
  town('Велика Димерка', 'смт', 'Київська', 'Броварський', 2, 'вул. Заліська, вул. Соборна, вул. Шевченка'),
  // Couriers come here too, but the directory knows no street.
  town('Колочава', 'с.', 'Закарпатська', 'Хустський', 0, ''),
]
const byRef = new Map(NP_CITIES.map((city) => [city.ref, city]))
export const npCity = (ref: unknown): NpCity | undefined => byRef.get(String(ref ?? ''))
export const npCityByName = (name: string) => NP_CITIES.find((city) => city.name === name)
export const fullCityName = ({ kind, name, region, area }: NpCity) =>
  [`${kind} ${name}`, region && `${region} р-н`, `${area} обл.`].filter(Boolean).join(', ')

const LOCKERS = 6
const FIRST_LOCKER = 5_000

function makeBranch(city: NpCity, number: number): NpBranch {
  const isLocker = number > FIRST_LOCKER
  const isPoint = !isLocker && number % 17 === 0
  const max_kg = isLocker ? 20 : number <= 3 ? 1_000 : number % 5 === 0 ? 10 : 30
  const road = city.streets[(number * 7) % city.streets.length]
  const address = `${road?.kind} ${road?.name}, ${1 + ((number * 13) % 118)}`
  const what = isLocker ? 'Поштомат «Нова Пошта»' : isPoint ? 'Пункт приймання-видачі' : 'Відділення'
  return {
    ref: npRef(`${city.ref} ${number}`),
    number,
    isLocker,
    name: `${what} №${number}${max_kg < 1_000 ? ` (до ${max_kg} кг)` : ''}: ${address}`,
    max_kg,
    takesCash: !isPoint,
    isClosed: !isLocker && number % 23 === 0,
    city,
  }
}
const branchLists = new Map<NpCity, NpBranch[]>()
/** All of a town's, closed ones too: addresses of older orders name them. */
export function branchesOf(city: NpCity): readonly NpBranch[] {
  let known = branchLists.get(city)
  if (!known) {
    const numbers = Array.from({ length: city.branches }, (_, index) => index + 1)
    if (city.branches > 5) for (let locker = 1; locker <= LOCKERS; locker++) numbers.push(FIRST_LOCKER + locker * 7)
    known = numbers.map((number) => makeBranch(city, number))
    branchLists.set(city, known)
  }
  return known
}
let branchByRef: Map<string, NpBranch> | undefined
export function npBranch(ref: unknown): NpBranch | undefined {
  branchByRef ??= new Map(NP_CITIES.flatMap(branchesOf).map((branch) => [branch.ref, branch]))
  return branchByRef.get(String(ref ?? ''))
}

// Searches ---------------------------------------------------------------------------------------------------------------

/** Before a town's name: "м. Київ". */
const KIND = /^(м|с|смт|місто|село|г|город)(\.\s*|\s+)/i

const askedTown = (typed: string) => plain(typed.trim().replace(KIND, '').replace(/,.*/, '')).trim()
/** Whether its whole name was typed. */
export const isNamed = ({ sounds }: NpCity, typed: string) => sounds.includes(askedTown(typed))

export function findCities(query: string, hasBranches: boolean): NpCity[] {
  const asked = askedTown(query)
  if (!asked) return []
  const fits = ({ sounds }: NpCity) => sounds.some((name) => ` ${name}`.includes(` ${asked}`))
  return NP_CITIES.filter((city) => (!hasBranches || city.branches > 0) && fits(city))
}

/** A number finds that branch first, then those that begin with it; words find the address. */
export function findBranches(city: NpCity, query: string): NpBranch[] {
  const open = branchesOf(city).filter(({ isClosed }) => !isClosed)
  const wanted = branchNumberIn(query)
  if (wanted === null) {
    const fits = matcher(query)
    return open.filter(({ name }) => fits(name))
  }
  return open.filter(({ number }) => String(number).startsWith(String(wanted))).sort((a, b) => a.number - b.number)
}

export const findStreets = (city: NpCity, query: string): NpStreet[] => {
  const fits = matcher(query)
  return query.trim() ? city.streets.filter(({ name }) => fits(name)) : []
}

// Addresses in words -------------------------------------------------------------------------------------------------------

const letter = 'а-яіїєґ'
const oneOf = (names: readonly string[]) => `(?:${names.join('|')})`
/** The town that a text names; of two the longer name. */
export function cityIn(text: string): NpCity | undefined {
  const words = plain(text)
  return NP_CITIES.filter(({ sounds }) => new RegExp(`(?<![a-z])${oneOf(sounds)}(?![a-z])`).test(words)).sort(
    (a, b) => b.name.length - a.name.length,
  )[0]
}

/** Behind a town a number alone is its branch, too: «Львів 9». */
export function branchNumberOf(city: NpCity | undefined, text: string): number | null {
  const number = branchNumberIn(text)
  if (number !== null || !city) return number
  const behindTown = new RegExp(`(?<![a-z])${oneOf(city.sounds)}[ ,]+(\\d{1,4}) ?(?:,|\\.(?!\\d)|$)`)
  const found = behindTown.exec(plain(text.trim().replace(/[\n\t;]+/g, ',')))?.[1]
  return found ? Number(found) : null
}
export const branchIn = (city: NpCity, text: string): NpBranch | undefined => {
  const number = branchNumberOf(city, text)
  return branchesOf(city).find((branch) => branch.number === number)
}

/** The next branch from this number on that is open and hands out whatever is paid there. */
export const usualBranch = (city: NpCity, number: number): NpBranch | undefined =>
  branchesOf(city).find((branch) => branch.number >= number && !branch.isClosed && branch.takesCash)

/** Not from the middle of another number: «НП 10 0671234567». */
const PHONE = /(?<!\d)(?:\+?\s*3?\s*8[\s(-]*)?0(?:[\s()-]*\d){9}(?!\d)/
/** «Вул. Івана Франка» is nobody. */
const STREET = new RegExp(
  `(?<![${letter}])(?:вул(?:иця)?|просп(?:ект)?|пр-т|бульв(?:ар)?|пров(?:улок)?|площа|ул(?:ица)?)(?:\\.|\\s)[^,;\\d\\n]*`,
  'gi',
)
/** Buyers answer a shop's form line by line: «ПІБ: …», «Отримувач …». */
const LABEL = /^([^:\d]{2,30}:\s*|(піб|отримувач|одержувач|получатель|фио)\s+)/i
const NO_NAME = /^(отрим|одерж|получ|прізв|(піб|фио|тел|моб|місто|смт|село|город|ім.?я)$)/i

/** With an unusual first name it has to stand apart, as «Сорока Квітка» does. «Будь ласка» is nobody. */
const isWrittenAsName = (part: string) =>
  /^[А-ЯІЇЄҐ][а-яіїєґ'’ʼ-]+( [А-ЯІЇЄҐ][а-яіїєґ'’ʼ-]+){1,2}$/i.test(part) &&
  / [А-ЯІЇЄҐ]/.test(part) &&
  !KIND.test(part) &&
  carrierInAddress(part) === 'other'

/** Wherever it stands between the rest, a name is known by its first name: «Одеса 7 Мороз Ганна Іванівна тел.». */
function nameIn(text: string, city: NpCity | undefined): string | undefined {
  const isTown = (word: string) => city?.sounds.some((name) => name.split(' ').includes(plain(word)))
  const isCapital = (word: string) => /^[A-ZА-ЯІЇЄҐ]/.test(word)
  for (const run of text.replace(STREET, ',').split(new RegExp(`[^a-z${letter}'’ʼ \\t-]+`, 'i'))) {
    const words = run.trim().split(/\s+/)
    const at = words.findIndex((word) => beginsWithFirstName(word) && !isTown(word))
    if (at < 0) continue
    const isSurname = (word = '') =>
      word.length > 1 && isCapital(word) === isCapital(words[at] ?? '') && !NO_NAME.test(word) && !isTown(word)
    const start = isSurname(words[at - 1]) ? at - 1 : at
    let end = at + 1
    while (isPatronymic(words[end]) || beginsWithFirstName(words[end] ?? '')) end++
    if (start === at && isSurname(words[end])) end++
    if (end - start > 1) return words.slice(start, end).join(' ')
  }
  return undefined
}

/** What a buyer wrote of himself in one go: name, phone, town and branch, in whatever order. */
export function parseRecipient(text: string): NpParsedRecipient {
  const found: NpParsedRecipient = {}
  const phone = PHONE.exec(text)?.[0]
  if (phone) found.phone = `38${phone.replace(/\D/g, '').slice(-10)}`
  const rest = phone ? text.replace(phone, '\n') : text
  const city = cityIn(rest)
  if (city) {
    found.city_ref = city.ref
    found.city_name = city.name
  }
  // «НП 8 0671234567» reads like an old way to write a phone.
  const number = branchNumberOf(city, rest) ?? branchNumberIn(text.replace(/0(?:[\s()-]*\d){9}/, '·'))
  if (number !== null) {
    const branch = city && branchesOf(city).find((one) => one.number === number)
    found.warehouse_num = String(number)
    if (branch && !branch.isClosed) {
      found.warehouse_ref = branch.ref
      found.warehouse_name = branch.name
    }
  }
  const parts = rest
    .split(/[\n\t,;]+/)
    .map((part) => part.trim().replace(LABEL, ''))
    .filter((part) => part && branchNumberIn(part) === null && !city?.sounds.some((name) => plain(part).includes(name)))
  const name = nameIn(rest, city) ?? parts.find(isWrittenAsName)
  if (name) found.name = name
  if (!city) {
    const place = parts.find(
      (part) => !(name && part.includes(name)) && new RegExp(`^[${letter}.'’ʼ -]{3,}$`, 'i').test(part),
    )
    if (place) found.city_str = place.replace(KIND, '')
  }
  return found
}
