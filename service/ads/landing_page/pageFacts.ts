import type { AdSettingsRecord } from '@/ads/adProject'
import type { LandingConfig } from '@/ads/landingConfig'
import { formatFixed } from '@/core/figures'
import type { ShopFacts } from '../../shops/shopFacts'
import { type AdProduct, isInStock } from '../adProducts'
import { html } from './html'

/** All that a landing is drawn from. */
export interface PageFacts {
  config: LandingConfig
  product: AdProduct
  settings: AdSettingsRecord
  shop: ShopFacts | undefined
  /** Where its form goes; a draft has none. */
  orderAddress: string | null
}

function hryvnias(sum: number) {
  const digits = Number.isInteger(sum) ? 0 : 2
  return html`${formatFixed(sum, digits)}&nbsp;<small>грн</small>`
}

export function photoAt({ config, product }: PageFacts, place: unknown, loading: 'lazy' | 'eager' = 'lazy') {
  const address = typeof place === 'number' && config.photos?.[place]
  return address && html`<img src="${address}" alt="${product.name}" loading="${loading}">`
}

export function priceTag({ product: { price, old_price } }: PageFacts) {
  const before =
    old_price && html`<s>${hryvnias(old_price)}</s><mark>−${hryvnias(Math.floor(old_price - price))}</mark>`
  return html`<p class="price"><b>${hryvnias(price)}</b>${before}</p>`
}

export const SOLD_OUT = 'Немає в наявності'

/** Leads to the form, and tells at once when there is nothing to order. */
export function orderLink({ product }: PageFacts, text = 'Замовити') {
  const isThere = isInStock(product)
  return html`<a class="button" href="#order" ${!isThere && 'data-sold-out'}>${isThere ? text : SOLD_OUT}</a>`
}
