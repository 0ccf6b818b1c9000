import { latin } from '@/core/latin'

/** Same numbers in the same order every time. */
export type Random = () => number

export const pick = <T>(random: Random, from: readonly T[]): T => from[Math.floor(random() * from.length)] as T
export function pickWeighted<T extends { weight: number }>(random: Random, from: readonly T[]): T {
  let left = random() * from.reduce((sum, { weight }) => sum + weight, 0)
  for (const one of from) {
    left -= one.weight
    if (left < 0) return one
  }
  return from[0] as T
}
export const digits = (random: Random, count: number) =>
  Array.from({ length: count }, () => Math.floor(random() * 10)).join('')

const FIRST =
  'Олена Ірина Наталія Оксана Тетяна Юлія Анна Марія Світлана Людмила Вікторія Катерина Галина Софія Дарина Христина Олександр Сергій Андрій Іван Микола Дмитро Володимир Юрій Віталій Богдан Тарас Максим Роман Назар Павло Ярослав'.split(
    ' ',
  )
const LAST =
  'Шевченко Бондаренко Коваленко Ткаченко Кравченко Савченко Марченко Петренко Лисенко Гриценко Руденко Павленко Левченко Харченко Мельник Бойко Кравчук Савчук Поліщук Романюк Шевчук Ковальчук Марчук Гаврилюк Мороз Коваль Гончар Кушнір Білик Швець Сорока Гнатюк Остапчук Дяченко Зінченко Онищенко Ярмоленко Стельмах Козак Барабаш Мазур Данилюк Федорук Іщенко Клименко Вдовиченко Панченко Литвин'.split(
    ' ',
  )
const OPERATORS = ['067', '068', '097', '098', '050', '066', '095', '099', '063', '073', '093']
const CITIES: [city: string, street: string, weight: number][] = [
  ['Київ', 'вул. Саксаганського', 9],
  ['Львів', 'вул. Городоцька', 5],
  ['Одеса', 'вул. Дерибасівська', 4],
  ['Дніпро', 'просп. Яворницького', 4],
  ['Харків', 'вул. Сумська', 4],
  ['Вінниця', 'вул. Соборна', 3],
  ['Запоріжжя', 'просп. Соборний', 2],
  ['Полтава', 'вул. Пушкарівська', 2],
  ['Івано-Франківськ', 'вул. Галицька', 2],
  ['Тернопіль', 'вул. Руська', 2],
  ['Хмельницький', 'вул. Проскурівська', 2],
  ['Черкаси', 'бульв. Шевченка', 2],
  ['Чернівці', 'вул. Головна', 1],
  ['Луцьк', 'просп. Волі', 1],
  ['Ужгород', 'вул. Корзо', 1],
  ['Біла Церква', 'вул. Ярослава Мудрого', 1],
]

export interface DemoBuyer {
  first_name: string
  last_name: string
  phone: string
  email: string
  city: string
  street: string
  branch: number
  house: number
}

export function makeBuyer(random: Random): DemoBuyer {
  const first_name = pick(random, FIRST)
  const last_name = pick(random, LAST)
  const [city, street] = pickWeighted(
    random,
    CITIES.map(([name, road, weight]) => ({ place: [name, road] as const, weight })),
  ).place
  return {
    first_name,
    last_name,
    phone: `+38${pick(random, OPERATORS)}${digits(random, 7)}`,
    email: random() < 0.4 ? `${latin(last_name)}.${latin(first_name)}${digits(random, 2)}@example.com` : '',
    city,
    street,
    branch: 1 + Math.floor(random() * (city === 'Київ' ? 320 : 45)),
    house: 1 + Math.floor(random() * 120),
  }
}

/** The buyer as an order names him. */
export const clientOf = ({ first_name, last_name, phone, email }: DemoBuyer) => ({
  client_first_name: first_name,
  client_last_name: last_name,
  phone,
  email,
})
