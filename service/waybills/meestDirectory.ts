import { foldText } from '@/core/search'
import type { MeestBranchRecord } from '@/shops/shopsContract'

type Branch = [city: string, number: number, address: string, most_kg: number]
const KNOWN: Branch[] = [
  ['Київ', 1, 'вул. Хрещатик, 22', 30],
  ['Київ', 26, 'просп. Перемоги, 67', 1000],
  ['Київ', 58, 'вул. Антоновича, 90', 30],
  ['Київ', 112, 'вул. Драгоманова, 31', 30],
  ['Київ', 140, 'вул. Полярна, 20', 1000],
  ['Київ', 207, 'просп. Оболонський, 1', 10],
  ['Львів', 2, 'вул. Городоцька, 174', 1000],
  ['Львів', 11, 'вул. Стрийська, 45', 30],
  ['Львів', 34, 'просп. Червоної Калини, 62', 30],
  ['Львів', 41, 'вул. Шевченка, 111', 10],
  ['Одеса', 3, 'вул. Чорноморського козацтва, 72', 1000],
  ['Одеса', 17, 'вул. Академіка Корольова, 33', 30],
  ['Одеса', 25, 'просп. Небесної Сотні, 4', 30],
  ['Харків', 5, 'просп. Науки, 27', 30],
  ['Харків', 14, 'вул. Полтавський Шлях, 56', 1000],
  ['Харків', 31, 'просп. Ювілейний, 54', 30],
  ['Дніпро', 4, 'вул. Робоча, 23', 1000],
  ['Дніпро', 19, 'просп. Поля, 46', 30],
  ['Дніпро', 28, 'вул. Калинова, 87', 10],
  ['Вінниця', 1, 'вул. Келецька, 57', 1000],
  ['Вінниця', 8, 'вул. Соборна, 34', 30],
  ['Івано-Франківськ', 2, 'вул. Галицька, 67', 1000],
  ['Івано-Франківськ', 6, 'вул. Незалежності, 119', 30],
  ['Тернопіль', 1, 'вул. Руська, 19', 30],
  ['Тернопіль', 5, 'вул. Бродівська, 44', 1000],
  ['Рівне', 3, 'вул. Соборна, 192', 30],
  ['Рівне', 7, 'вул. Київська, 69', 1000],
  ['Луцьк', 1, 'просп. Волі, 27', 30],
  ['Луцьк', 4, 'вул. Рівненська, 76', 1000],
  ['Полтава', 2, 'вул. Європейська, 66', 1000],
  ['Полтава', 9, 'вул. Соборності, 40', 30],
  ['Чернівці', 1, 'вул. Головна, 246', 1000],
  ['Чернівці', 6, 'вул. Небесної Сотні, 5', 30],
  ['Хмельницький', 3, 'вул. Зарічанська, 5', 30],
  ['Хмельницький', 10, 'вул. Курчатова, 8', 1000],
  ['Ужгород', 2, 'вул. Собранецька, 89', 30],
  ['Черкаси', 1, 'бульв. Шевченка, 205', 30],
  ['Черкаси', 4, 'вул. Смілянська, 122', 1000],
  ['Суми', 2, 'вул. Харківська, 8', 30],
  ['Житомир', 1, 'вул. Київська, 77', 1000],
  ['Житомир', 3, 'вул. Перемоги, 10', 30],
  ['Чернігів', 5, 'просп. Миру, 49', 30],
  ['Запоріжжя', 2, 'просп. Соборний, 159', 1000],
  ['Запоріжжя', 12, 'вул. Перемоги, 63', 30],
  ['Біла Церква', 1, 'вул. Ярослава Мудрого, 40', 30],
]
const cities = [...new Set(KNOWN.map(([city]) => city))]

/** The branches of Meest, as far as this service plays it. */
export const MEEST_BRANCHES: readonly MeestBranchRecord[] = KNOWN.map(([city, number, address, max_weight]) => ({
  id: `meest-${cities.indexOf(city) + 1}-${number}`,
  label: `${city}, відділення №${number}, ${address}`,
  max_weight,
}))
/** One of a town's, the same for the same number. */
export function usualMeestBranch(city: string, number: number): MeestBranchRecord | undefined {
  const known = MEEST_BRANCHES.filter(({ label }) => label.startsWith(`${city}, `))
  return known[number % known.length]
}
export const meestBranch = (id: string | undefined) => MEEST_BRANCHES.find((branch) => branch.id === id)
const words = (text: string) =>
  foldText(text)
    .split(/[ ,.-]+/)
    .filter(Boolean)

/** Every word has to begin one of the branch's: "київ 26" finds branch 26, not 126. */
export function findMeestBranches(query: string): MeestBranchRecord[] {
  const asked = words(query)
  if (asked.length === 0) return []
  return MEEST_BRANCHES.filter(({ label }) => {
    const known = words(label)
    return asked.every((word) => known.some((one) => (/^\d+$/.test(word) ? one === word : one.startsWith(word))))
  }).slice(0, 20)
}
