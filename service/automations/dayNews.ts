import { mayHear } from '@/core/access'
import { pluralUk } from '@/core/format'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { groupBy } from '../finance/sums'
import { withListed } from '../stock/cardFacts'
import { type Alert, alertSeller, hasAlertChannel } from './alerts'
import { type WorkHours, withinHours } from './runFacts'

interface DayNews extends Pick<Alert, 'rights' | 'shop_id' | 'opens'> {
  text: string
  /** What it asks for: by the morning it may be done. */
  task?: number
  /** Which goods have run out: by then there may be more. */
  sku?: string
}
interface DayNewsFacts extends DayNews {
  id: number
  kind: keyof typeof MESSAGES
  ready_at: string
}
declare module '../core/facts' {
  interface Facts {
    /** What waits for its message. */
    dayNews: DayNewsFacts
  }
}

const MOST_LISTED = 15
/** Telegram takes 4,096, with the ФОП's name and what stands before the list. */
const MOST_SIGNS = 3_800
export function listed(texts: readonly string[], between: string): string {
  const shown: string[] = []
  for (const text of texts.slice(0, MOST_LISTED))
    if ([...shown, text].join(between).length <= MOST_SIGNS) shown.push(text)
  const left = texts.length - shown.length
  return [...shown, ...(left > 0 ? [`і ще ${left}`] : [])].join(between)
}

/** Each kind as one message, however much has come together. */
const MESSAGES = {
  emptied: (goods: readonly string[]) =>
    goods.length === 1
      ? `Товар закінчився: ${goods[0]}`
      : `${pluralUk(goods.length, 'Закінчився', 'Закінчилися', 'Закінчилося')} ${goods.length} ${pluralUk(goods.length, 'товар', 'товари', 'товарів')}: ${listed(goods, '; ')}`,
  by_hand: (tasks: readonly string[]) => listed(tasks, '\n'),
} as const

export const SELLERS_DAY: WorkHours = { from: 9, to: 22 }
/** That moment, or the morning after its night. */
export const byDay = (at: string) => withinHours(at, SELLERS_DAY)

/** For what nobody has to be woken for. */
export function tellByDay(store: Store, kind: DayNewsFacts['kind'], news: DayNews, at: string) {
  const isKnown = news.sku !== undefined && store.dayNews.find('sku', news.sku) !== undefined
  if (isKnown || !hasAlertChannel(store)) return
  store.dayNews.put({ ...news, id: store.dayNews.nextId(), kind, ready_at: byDay(at) })
}

export const sendDayNews: Due = ({ store, at }) => {
  // What was ready by day is brought by the first request after it, at whatever hour.
  if (byDay(at) > at) return
  const ready = store.dayNews.all().filter(({ ready_at }) => ready_at <= at)
  function isOpen({ task, sku }: DayNews): boolean {
    const row = sku === undefined ? undefined : store.stock.get(sku)
    return row ? withListed(row, row.qty ?? 0) <= 0 : task === undefined || store.task.get(task)?.completed_at === null
  }
  for (const [, news] of groupBy(ready.filter(isOpen), ({ kind, shop_id }) => `${kind} ${shop_id}`)) {
    const [{ kind, shop_id, opens }] = news
    const text: Alert['text'] = (user) => {
      const heard = news.flatMap((one) => (mayHear(user, one) ? one.text : []))
      return heard.length > 0 ? MESSAGES[kind](heard) : ''
    }
    alertSeller(store, { rights: [], shop_id, text, opens: news.length === 1 ? opens : undefined }, at)
  }
  for (const { id } of ready) store.dayNews.remove(id)
}
