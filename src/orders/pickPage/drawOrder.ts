import { decimalComma } from '@/core/format'
import { ownSku } from '@/stock/stock'
import { type PickPageOrder, pickOrderNo } from '../pickList'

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
  /** He has read that somebody else was faster. */
  onSeen: () => void
}
/** What goes into one box. */
export interface PageParcel extends PickPageOrder {
  orders: readonly number[]
  /** Cancelled, while other goods travel under the same number. */
  isLeftOut: boolean
  /** Somebody else has packed it while goods were laid in here. */
  isBeaten: boolean
}

export const lookOf = ({ packed: _, isBeaten: _beaten, items, ...parcel }: PageParcel): string =>
  JSON.stringify([parcel, items.map(({ taken: _taken, ...item }) => item)])

/** The end of the number is what people compare with the label. */
function waybill(ttn: string) {
  if (!ttn) return make('h2', 'none', 'ТТН ще немає')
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
    if (++tries < MOST_TRIES) picture.dataset.lost = address
  }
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
  if (order.canceled) {
    element.append(
      make('p', 'canceled', order.isLeftOut ? 'Скасовано — цих товарів не кладіть' : 'Скасовано — не відправляти'),
    )
    return { element, look: lookOf(order), tick: () => {} }
  }
  if (order.note) element.append(make('p', 'note', order.note))

  const rows = order.items.map((item) => {
    const picture = drawPicture(item.image)
    const name = make('span', 'name', item.name)
    if (ownSku(item.sku)) name.append(make('small', '', item.sku))
    const row = make('button', 'item', picture, name, make('b', item.qty > 1 ? 'many' : '', decimalComma(item.qty)))
    row.type = 'button'
    row.setAttribute('role', 'checkbox')
    row.onclick = () => onTake(item.id, row.getAttribute('aria-checked') !== 'true')
    return row
  })
  const pack = make('button', 'pack', 'Запаковано')
  pack.type = 'button'
  pack.onclick = () => onPack(pack.getAttribute('aria-pressed') !== 'true')
  const seen = make('button', '', 'Зрозуміло')
  seen.type = 'button'
  seen.onclick = onSeen
  const beaten = make('p', 'beaten', make('b', '', 'Щойно запакував хтось інший'), seen)
  beaten.setAttribute('role', 'status')
  element.append(make('div', 'items', ...rows), pack)

  function tick({ packed, isBeaten, items }: PageParcel) {
    for (const [position, row] of rows.entries())
      row.setAttribute('aria-checked', String(items[position]?.taken === true))
    // It stays open: the next order would come under a finger that is still busy here.
    element.toggleAttribute('data-packed', packed && !isBeaten)
    if (isBeaten) pack.before(beaten)
    else beaten.remove()
    element.toggleAttribute('data-beaten', isBeaten)
    element.toggleAttribute('data-ready', !isBeaten && items.every(({ taken }) => taken))
    pack.setAttribute('aria-pressed', String(packed))
  }
  tick(order)
  return { element, look: lookOf(order), tick }
}
