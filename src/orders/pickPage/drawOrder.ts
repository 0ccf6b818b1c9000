/*
 * Builds the DOM of one parcel on the storekeeper's page and later updates it in place.
 * `drawOrder` returns the element, its `look` and a `tick`: while `lookOf` gives the same string
 * for a newer parcel, calling `tick` is enough, otherwise the element has to be drawn again. Taps
 * change nothing here by themselves. They go out through the callbacks, and the attributes follow
 * when `tick` runs with the new state.
 */
import { decimalComma } from '@/core/format'
import { ownSku } from '@/stock/stock'
import { packingNotes, pickOrderNo } from '../pickList'
import type { PageParcel } from './boxes'

export function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className = '',
  ...content: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag)
  element.className = className
  element.append(...content)
  return element
}

export interface DrawnOrder {
  element: HTMLElement
  /** Everything but the ticks; when it differs, the order is drawn anew. */
  look: string
  tick: (parcel: PageParcel) => void
}
interface Actions {
  onTake: (itemId: number, isTaken: boolean) => void
  onPack: (isPacked: boolean) => void
  /** He has read what others have done with the box. */
  onSeen: () => void
}
/**
 * `packed`, `news` and `taken` are left out because `tick` can show them on the existing element.
 * A quantity going from 1 to 2 changes the string, a line being taken does not.
 */
export const lookOf = ({ packed: _, news: _news, items, ...parcel }: PageParcel): string =>
  JSON.stringify([parcel, items.map(({ taken: _taken, ...item }) => item)])

/** The end of the number is what people compare with the label. */
function waybill(ttn: string) {
  if (!ttn) return make('h2', 'none', 'ТТН ще немає')
  // Fourteen digits such as 12345678901234 become 12, 3456, 7890 and a bold 1234. Other numbers
  // are split only before their last four characters.
  const groups = /^\d{14}$/.test(ttn) ? [ttn.slice(0, 2), ttn.slice(2, 6), ttn.slice(6, 10)] : [ttn.slice(0, -4)]
  return make('h2', '', ...groups.map((group) => make('span', '', group)), make('b', '', ttn.slice(-4)))
}

const MOST_TRIES = 5
function drawPicture(address: string) {
  const picture = make('img', 'picture')
  picture.alt = ''
  picture.loading = 'lazy'
  let tries = 0
  picture.onerror = () => {
    picture.removeAttribute('src')
    // Failures one to four leave the address in `data-lost` for another try; the fifth does not,
    // so a dead picture is not asked for endlessly.
    if (++tries < MOST_TRIES) picture.dataset.lost = address
  }
  // With any other kind of address `src` stays unset, so no error fires and nothing is retried.
  if (/^(https?:|\/|data:image\/)/i.test(address)) picture.src = address
  return picture
}
/** Photos that a poor network swallowed; call it when there is one again. */
export function askForLostPictures(place: HTMLElement) {
  for (const picture of place.querySelectorAll<HTMLImageElement>('[data-lost]')) {
    picture.src = picture.dataset.lost ?? ''
    delete picture.dataset.lost
  }
}

export function drawOrder(order: PageParcel, { onTake, onPack, onSeen }: Actions): DrawnOrder {
  const about = [order.carrier, pickOrderNo(order), order.mkt_label, `${decimalComma(order.qty)}\u00a0шт`]
  const element = make(
    'section',
    'order',
    make('header', '', waybill(order.ttn), make('p', '', about.filter(Boolean).join(' · '))),
  )
  const seen = make('button', '', 'Зрозуміло')
  seen.type = 'button'
  seen.onclick = onSeen
  const text = make('b')
  const news = make('p', 'news', text, seen)
  news.setAttribute('role', 'status')
  /** Above `place`, and gone once it is read. */
  function tell(told: string, place: Element | null) {
    text.textContent = told
    // Moved anew, it would lose the finger that is on it.
    if (!told) news.remove()
    else if (!news.isConnected) element.insertBefore(news, place)
  }
  // A canceled parcel gets no rows and no pack button, so its `tick` has only the news to keep
  // current.
  if (order.canceled) {
    element.append(
      make('p', 'canceled', order.isLeftOut ? 'Скасовано — цих товарів не кладіть' : 'Скасовано — не відправляти'),
    )
    const tick = (parcel: PageParcel) => tell(parcel.news, null)
    tick(order)
    return { element, look: lookOf(order), tick }
  }
  if (order.laidIn)
    element.append(make('p', 'note', `${order.laidIn} вже запаковано: покладіть решту в ту саму посилку`))
  element.append(...packingNotes(order).map((note) => make('p', 'note', note)))

  const rows = order.items.map((item) => {
    const picture = drawPicture(item.image)
    const name = make('span', 'name', item.name)
    if (ownSku(item.sku)) name.append(make('small', '', item.sku))
    const row = make('button', 'item', picture, name, make('b', item.qty > 1 ? 'many' : '', decimalComma(item.qty)))
    row.type = 'button'
    row.setAttribute('role', 'checkbox')
    // The state is read from the row at the moment of the tap, since `tick` may have changed it
    // after `item` was captured.
    row.onclick = () => onTake(item.id, row.getAttribute('aria-checked') !== 'true')
    return row
  })
  const pack = make('button', 'pack', 'Запаковано')
  pack.type = 'button'
  pack.onclick = () => onPack(pack.getAttribute('aria-pressed') !== 'true')
  element.append(make('div', 'items', ...rows), pack)

  // Rows and items are matched by position. That holds because `look` contains the item ids in
  // order, so a reordered list is drawn anew instead.
  function tick({ packed, news, items }: PageParcel) {
    for (const [position, row] of rows.entries())
      row.setAttribute('aria-checked', String(items[position]?.taken === true))
    // It stays open: the next order would come under a finger that is still busy here.
    element.toggleAttribute('data-packed', packed && !news)
    tell(news, pack)
    element.toggleAttribute('data-ready', !packed && items.every(({ taken }) => taken))
    pack.setAttribute('aria-pressed', String(packed))
  }
  // Until this first call neither the rows nor the button carry their checked or pressed state.
  tick(order)
  return { element, look: lookOf(order), tick }
}
