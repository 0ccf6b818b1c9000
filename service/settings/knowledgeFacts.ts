import { isUsedByAi, type KnowledgeEntryRecord } from '@/settings/knowledge'
import type { Store } from '../core/facts'

declare module '../core/facts' {
  interface Facts {
    knowledge: KnowledgeEntryRecord
  }
}

/** How buyers ask about the standard topics. */
const SIGNS = new Map([
  ['Коли відправляємо', /(коли|сьогодні|завтра|швидко).*(відправ|надішл)|(відправ|надішл).*(коли|сьогодні|завтра)/],
  ['Способи оплати', /плат|накладен|картк/],
  ['Доставка', /достав|пошт|самовив|кур.?єр/],
  ['Повернення / обмін', /поверн|обмін/],
  ['Брак або не той товар', /брак|не той|злам|пошкодж|розбит/],
  ['Скасування замовлення', /скасу|відмов|відмін/],
  ['Гарантія', /гарант/],
  ['Знижки й торг', /зниж|торг|дешевш/],
  ['Графік і контакти', /графік|працюєте|контакт|адрес|прийти/],
  ['Опт / гуртові ціни', /(^|\P{L})опт|гурт/u],
])

/** Without their endings, so that «пакування» meets «запакуєте». */
const stemsOf = (title: string) => (title.toLowerCase().match(/\p{L}{4,}/gu) ?? []).map((word) => word.slice(0, 4))

/** One word of several says little: «подарунок» may be asked about without its wrapping. */
function isAbout(question: string, { title }: KnowledgeEntryRecord) {
  const stems = stemsOf(title)
  return SIGNS.get(title)?.test(question) ?? stems.filter((stem) => question.includes(stem)).length * 2 > stems.length
}

/** What the seller's own entries say to a buyer's question; null where they say nothing. */
export function knownAnswer(store: Store, question: string): string | null {
  const asked = question.toLowerCase()
  const fitting = store.knowledge.all().filter((entry) => isUsedByAi(entry) && isAbout(asked, entry))
  return fitting.map(({ content }) => content).join('\n') || null
}
