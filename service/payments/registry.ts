import type { EdrLookupResult } from '@/payments/invoice'

const firm = (short: string, address: string, director: string, closed = false): EdrLookupResult => ({
  found: true,
  name: short.replace('ТОВ', 'Товариство з обмеженою відповідальністю').replace('ПП', 'Приватне підприємство'),
  name_short: short,
  address,
  director,
  closed,
})

/** The state registry as this service plays it: made-up firms, and two codes that it fails on. */
const REGISTRY: Record<string, EdrLookupResult> = {
  '41739207': firm('ТОВ «Світлиця Декор»', '04070, м. Київ, вул. Спаська, 18, офіс 4', 'Гнатюк Марина Олегівна'),
  '39614755': firm('ТОВ «Кавʼярні Лева»', '79008, м. Львів, вул. Друкарська, 9', 'Стецько Роман Ігорович'),
  '44281061': firm('ПП «Готель Затишок»', '65026, м. Одеса, вул. Грецька, 31', 'Бондар Віктор Павлович'),
  '37052845': firm('ТОВ «Оріон Трейд»', '61057, м. Харків, вул. Сумська, 112', 'Левченко Ігор Сергійович', true),
  '40000011': { found: false, reason: 'unavailable' },
  '40000027': { found: false, reason: 'registry', message: 'Відомості про цю особу тимчасово закрито.' },
}

export const lookUpFirm = (code: string): EdrLookupResult =>
  (Object.hasOwn(REGISTRY, code) && REGISTRY[code]) || { found: false, reason: 'not_found' }
