import { feedPrice } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { cardsOf } from '../stock/cardFacts'
import { groupsOf, groupTag, pictureTags, tag, xmlText, ymlCatalog } from '../stock/yml'
import type { DropperLinkFacts } from './linkFacts'
import { offeredGoods } from './offeredGoods'

interface FeedCall {
  markup: number
  plus: number
  origin: string
  now: Date
}

/** The link's goods for the dropper's own shop. What has no price for him is left out. */
export function dropperFeed(store: Store, link: DropperLinkFacts, { markup, plus, origin, now }: FeedCall): string {
  const goods = offeredGoods(store, link).filter(({ item }) => item.price !== null)
  const groups = groupsOf(goods.map(({ row }) => row))
  const offers = goods.map(({ row, item }) => {
    const cards = cardsOf(store, row.id)
    const card = cards.find(({ description }) => description) ?? cards[0]
    return [
      `<offer id="${xmlText(item.sku)}" available="${item.qty > 0}">`,
      tag('vendorCode', item.sku),
      tag('name', item.name),
      tag('name_ua', item.name),
      tag('price', feedPrice(item.price ?? 0, markup, plus)),
      tag('currencyId', 'UAH'),
      groupTag(row.category),
      ...pictureTags(card?.images?.length ? card.images : [item.image_url], origin),
      tag('vendor', card?.brand),
      tag('description', card?.description),
      tag('quantity_in_stock', item.qty),
      '</offer>',
    ].join('')
  })
  return ymlCatalog(link.name, groups, offers, now)
}
