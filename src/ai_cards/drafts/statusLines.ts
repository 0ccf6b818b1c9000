/*
 * Builds the status line that a listing draft gets for Prom and for Rozetka: a state with its
 * texts, a price, a remark and the next action. Each exported builder spreads the state its own
 * switch picks, then adds the rest from the draft and the typed offer. Nothing is fetched or
 * stored, but the minutes of a running Prom import are counted from the clock at the moment of the
 * call.
 */
import { formatUah, toHundredths } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { isoToDmy, parseServerDate } from '@/core/time'
import {
  isInPromShop,
  isOnProm,
  isSentToRozetka,
  type ListingDraftRecord,
  type RozetkaPublication,
} from '../listingDraft'
import type { Offer, Platform } from './draftRules'

interface State {
  label: string
  kind: 'none' | 'busy' | 'done' | 'warn' | 'fail'
  /** It waits for days: the icon doesn't turn. */
  still?: boolean
  hint?: string | null
  quiet?: string | null
}
type Remark = { text: string; isWarning?: boolean } | null
/**
 * Either a button to press, an offer field to fill in, a text about what else is lacking, or null
 * when there is nothing to do.
 */
type Action = { button: string; isGhost?: boolean } | { need: 'price' | 'sku'; text: string } | { lack: string } | null

export interface PlatformStatusLine extends State {
  key: Platform
  name: string
  where?: string
  price: string
  note: Remark
  action: Action
  /** The link to another shop. */
  alt?: string
}

const money = (sum: number) => formatUah(sum, { digits: 'exact' })
/**
 * A zero price is not a discount, however high the old one is, and neither is an old price equal
 * to the current one.
 */
const isReduced = (price: number, old: number) => price > 0 && old > price
const warning = (text: string): Remark => ({ text, isWarning: true })

export const NO_PRICE = '—'
function priceText(price: number, old: number) {
  if (!price) return NO_PRICE
  return isReduced(price, old) ? `${money(price)}, закреслена ${money(old)}` : money(price)
}

/**
 * The price is asked for first, so with both missing only the price is named. Null means the offer
 * is complete, and callers use that with ?? to fall through to their button.
 */
function needOf({ price, hasSku }: Offer): Action {
  if (!price) return { need: 'price', text: 'Вкажіть ціну' }
  return hasSku ? null : { need: 'sku', text: 'Вкажіть артикул' }
}

const LONG_IMPORT =
  'Prom ще обробляє імпорт. Зазвичай 2–10 хв, інколи довше, коли в магазині йде інший імпорт чи оновлення з фіду. Щойно товар зʼявиться в магазині — статус зміниться сам.'

function promState({ status, prom_import_error: text, published_at }: ListingDraftRecord): State {
  switch (status) {
    case 'queued':
      return { label: 'У черзі', kind: 'busy', hint: text }
    case 'publishing': {
      // A missing date falls back to now and gives 0 minutes, which shows the label without a
      // number. Rounding makes 90 seconds 2 minutes, and the long explanation appears from 9.5
      // minutes on.
      const minutes = Math.round((Date.now() - (parseServerDate(published_at)?.getTime() ?? Date.now())) / 60_000)
      return {
        label: minutes >= 1 ? `Публікується · ${minutes} хв` : 'Публікується…',
        kind: 'busy',
        quiet: minutes >= 10 ? LONG_IMPORT : null,
      }
    }
    case 'published':
      return { label: 'Опубліковано', kind: 'done', quiet: text }
    case 'partial':
      return { label: 'Частково', kind: 'warn', hint: text }
    case 'failed':
      return { label: 'Помилка', kind: 'fail', hint: text }
    default:
      return { label: status === 'exported' ? 'Скачано у файлі' : 'Не викладено', kind: 'none' }
  }
}

/**
 * The first match wins. A price that differs from the one on Prom hides any remark on the
 * discount, and the discount's own error is told only while the offer still has a reduced price.
 */
function promNote(draft: ListingDraftRecord, { price, old }: Offer): Remark {
  const { base, value, until, pending, error } = draft.prom_discount ?? {}
  if (isOnProm(draft) && draft.prom_price && draft.prom_price !== price)
    return warning('Щоб змінити ціну на Prom, натисніть «Оновити на Prom»')
  if (!isReduced(price, old)) {
    // The offer has no discount any more, but the draft still records one for Prom.
    if (isOnProm(draft) && base) return warning('Щоб зняти знижку на Prom, натисніть «Оновити на Prom»')
    return price ? { text: 'Без знижки' } : null
  }
  if (error) return warning(`Знижку не прийнято: ${error}`)
  if (!isOnProm(draft)) return { text: 'Знижка на 30 днів після публікації' }
  if (pending) return { text: 'Знижка ставиться…' }
  // The value is compared with the amount taken off, not with the reduced price: for 400 instead
  // of 500 it must equal toHundredths(100). If either number differs or the end date is missing,
  // the seller is asked to update.
  if (until && base === old && value === toHundredths(old - price))
    return { text: `Знижка до ${isoToDmy(until.slice(0, 10))}` }
  return warning('Щоб на Prom була ця знижка, натисніть «Оновити на Prom»')
}

export function promPublicationLine(draft: ListingDraftRecord, offer: Offer, shops: ShopRecord[]): PlatformStatusLine {
  const state = promState(draft)
  const isPlaced = isOnProm(draft)
  const hasChoice = shops.length > 1
  // A placed draft may be in several shops; before that only the shop it was last sent to can
  // match.
  const holders = shops.filter(({ id }) => (isPlaced ? isInPromShop(draft, id) : id === draft.published_shop_id))
  const isTold = hasChoice && state.kind !== 'fail' && state.kind !== 'none' && holders.length > 0
  // The price on Prom goes before the typed one once the draft is placed, and a zero there falls
  // back to the offer. A busy state offers no action, even if the offer lacks something.
  return {
    ...state,
    key: 'prom',
    name: 'Prom',
    where: isTold ? `у «${holders.map(({ name }) => name).join('», «')}»` : undefined,
    price: priceText((isPlaced && draft.prom_price) || offer.price, offer.old),
    note: promNote(draft, offer),
    action:
      state.kind === 'busy'
        ? null
        : (needOf(offer) ?? { button: isPlaced ? 'Оновити на Prom' : 'Викласти на Prom', isGhost: isPlaced }),
    alt: isPlaced && holders.length < shops.length && hasChoice ? 'В інший магазин Prom' : undefined,
  }
}

const MODERATION = 'Модерація зазвичай триває 1–3 дні. Статус оновиться сам, коли товар зʼявиться в каталозі Розетки.'

const CHANGES = 'Зміни тексту й фото внесіть у кабінеті Розетки'

/**
 * A missing is_outdated counts as true, so the advice about changes is hidden only by an explicit
 * false or null.
 */
function rozetkaState({ status, card, error, is_outdated = true }: RozetkaPublication): State {
  switch (status) {
    case 'created':
      // Created without a card means that moderation is still going on.
      if (!card) return { label: 'На модерації', kind: 'busy', still: true, quiet: MODERATION }
      return {
        ...(card.active
          ? { label: 'У продажу', kind: 'done' }
          : { label: 'Пройшов модерацію, не в продажу', kind: 'warn' }),
        quiet: is_outdated ? CHANGES : null,
      }
    case 'queued':
      return { label: 'У черзі на створення', kind: 'busy' }
    case 'creating':
      return { label: 'Створюємо…', kind: 'busy' }
    case 'failed':
      return { label: 'Помилка', kind: 'fail', hint: error }
    case 'unknown':
      return { label: 'Невідомо', kind: 'warn', hint: error || 'Перевірте товар у кабінеті Rozetka' }
    default:
      return { label: 'Не викладено', kind: 'none' }
  }
}

function rozetkaNote(
  { promo_error, promo_at, card }: RozetkaPublication,
  shown: number,
  { price, old }: Offer,
): Remark {
  if (promo_error) return warning(`Акцію не прийнято: ${promo_error}`)
  // The discount is judged by the shown price, which may be the card's. With 450 on the card, 400
  // typed and an old price of 420 the remark says there is no promotion.
  if (!isReduced(shown, old)) return price ? { text: 'Без акції' } : null
  if (promo_at) return { text: 'Акцію поставлено' }
  return { text: card ? 'Акція ставиться…' : 'Акція після модерації' }
}

export function rozetkaPublicationLine(draft: ListingDraftRecord, offer: Offer): PlatformStatusLine {
  const rozetka = draft.rozetka ?? {}
  const shown = rozetka.card?.price || offer.price
  // Price and SKU are left out because needOf asks for them from the offer as typed. What remains
  // blocks the button only after those two are filled in.
  const lacks = rozetka.problems?.filter((problem) => problem !== 'ціна' && problem !== 'артикул') ?? []
  const next = lacks.length > 0 ? { lack: `Бракує: ${lacks.join(', ')}` } : { button: 'Викласти на Розетку' }
  return {
    ...rozetkaState(rozetka),
    key: 'rz',
    name: 'Розетка',
    price: priceText(shown, offer.old),
    note: rozetkaNote(rozetka, shown, offer),
    action: isSentToRozetka(draft) ? null : (needOf(offer) ?? next),
  }
}
