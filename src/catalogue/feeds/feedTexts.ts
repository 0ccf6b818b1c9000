/*
 * Turns the values of supplier feeds into the Ukrainian texts on screen: names, offer prices, the
 * age of the last fetch, column labels and a marketplace hint.
 */
import { formatSum } from '@/core/format'
import { parseServerDate } from '@/core/time'
import type { SupplierFeedRecord } from '../supplierFeed'

export const feedName = ({ name, url }: SupplierFeedRecord) => name || url

const CURRENCY_SIGNS: Readonly<Record<string, string>> = { UAH: '₴', USD: '$', EUR: '€' }

export function formatOfferMoney(value: number | null | undefined, currency = 'UAH'): string {
  if (value === null || value === undefined) return '—'
  // A currency without a sign here is shown by its code, so PLN stays PLN.
  return `${formatSum(value)} ${CURRENCY_SIGNS[currency] ?? currency}`
}

export function formatFetchedAgo(time: string | null, now = Date.now()): string {
  const date = parseServerDate(time)
  if (!date) return 'ще не оновлювався'
  // A time slightly ahead of this clock gives a negative age and ends here too. Past 30 seconds
  // the rounding below yields at least 1, so "0 хв" never appears.
  if (now - date.getTime() <= 30_000) return 'щойно'
  // 59 min 40 s rounds to 60 and reads as 1 hour; 90 minutes read as 2 hours. From 1440, a whole
  // day, the date is shown.
  const minutes = Math.round((now - date.getTime()) / 60_000)
  if (minutes < 60) return `${minutes} хв тому`
  return minutes < 1440 ? `${Math.round(minutes / 60)} год тому` : date.toLocaleDateString('uk-UA')
}

export const FEED_COLUMN_LABELS: Readonly<Record<string, string>> = {
  name: 'назва',
  sku: 'артикул',
  price: 'ціна',
  rrp: 'РРЦ',
  qty: 'кількість',
  available: 'наявність',
  pictures: 'фото',
  category: 'категорія',
  vendor: 'бренд',
  barcode: 'штрихкод',
  currency: 'валюта',
}

export const OUTFEED_HINTS = {
  epicentr:
    'Епіцентр не дає створювати товари через API — лише прайсом. Кабінет продавця Епіцентр → «Товари» → «Імпорт» за посиланням (XML) → вставте посилання (один раз). Ціну й наявність ми додатково оновлюємо через API Епіцентру, якщо в «Налаштування → ФОПи» доданий ключ з правом «оновлення оферів».',
}
