import { file } from '../core/answers'
import type { Store } from '../core/facts'
import { publishCode } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { groupsOf, groupTag, pictureTags, tag, xmlText, ymlCatalog } from '../stock/yml'
import { type OfferFacts, targetPrice, targetQty } from './feedFacts'
import { articleOfOffer } from './publications'

declare module '../core/publicCodes' {
  interface PublicCodes {
    outgoingFeed: 'epicentr'
  }
}
declare module '../core/facts' {
  interface Facts {
    outgoingFeed: { id: 'epicentr'; code: string }
  }
}

const listedOffers = (store: Store) => store.supplierOffer.where('on_epicentr', true)

/**
 * An offer that the supplier has dropped stays as unavailable, so that Epicentr takes it off sale. So do all where the last
 * ФОП is deleted.
 */
function offerXml(store: Store, offer: OfferFacts, origin: string): string {
  const feed = store.supplierFeed.get(offer.feed)
  const price = feed && targetPrice(offer, feed)
  if (!price) return ''
  const qty = store.shop.all().length > 0 ? targetQty(offer, feed) : 0
  return [
    `<offer id="${xmlText(`${offer.feed}-${offer.offer_id}`)}" available="${qty > 0}">`,
    tag('vendorCode', articleOfOffer(offer)),
    tag('name', offer.name),
    tag('price', price),
    tag('currencyId', 'UAH'),
    groupTag(offer.category),
    ...pictureTags(offer.pictures, origin),
    tag('quantity_in_stock', qty),
    '</offer>',
  ].join('')
}

export default [
  route('GET /api/suppliers/outfeeds', { right: 'suppliers' }, ({ store, origin }) => {
    const { code } =
      store.outgoingFeed.get('epicentr') ??
      store.outgoingFeed.put({ id: 'epicentr', code: publishCode(store, 'outgoingFeed', 'epicentr') })
    return { epicentr: { url: `${origin}/api/suppliers/out/${code}/epicentr.xml`, count: listedOffers(store).length } }
  }),
  route('GET /api/suppliers/out/:code/epicentr.xml', { right: 'public' }, ({ openCode, params, now, origin }) => {
    const { store } = openCode('outgoingFeed', params.code) ?? refuse(404, 'Прайс не знайдено')
    const offers = listedOffers(store).toSorted((a, b) => a.id.localeCompare(b.id))
    const lines = offers.map((offer) => offerXml(store, offer, origin))
    const bytes = ymlCatalog(store.shop.all()[0]?.name, groupsOf(offers), lines, now)
    return file({ name: 'epicentr.xml', type: 'application/xml; charset=utf-8', bytes, isInline: true })
  }),
]
