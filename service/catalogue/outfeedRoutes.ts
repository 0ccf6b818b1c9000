import { file } from '../core/answers'
import type { Facts, Store } from '../core/facts'
import { publishCode } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { groupsOf, groupTag, pictureTags, tag, xmlText, ymlCatalog } from '../stock/yml'
import { articleOfOffer, numberInFile, targetPrice, targetQty } from './feedFacts'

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

type Line = Omit<Facts['formerOffer'], 'price'> & { price: number | null; qty: number }
/**
 * An offer that the supplier has dropped stays as unavailable, so that Epicentr takes it off sale. So does what has left its
 * list, and all where the last ФОП is deleted.
 */
function linesOf(store: Store): Line[] {
  const listed = listedOffers(store).map((offer): Line => {
    const feed = store.supplierFeed.get(offer.feed)
    const price = feed ? targetPrice(offer, feed) : null
    const qty = feed && store.shop.all().length > 0 ? targetQty(offer, feed) : 0
    return { ...offer, id: numberInFile(offer), article: articleOfOffer(offer), price, qty }
  })
  const numbers = new Set(listed.map(({ id }) => id))
  const former = store.formerOffer.all().filter(({ id }) => !numbers.has(id))
  return [...listed, ...former.map((offer) => ({ ...offer, qty: 0 }))].sort((a, b) => a.id.localeCompare(b.id))
}

const lineXml = ({ id, article, name, category, pictures, price, qty }: Line, origin: string): string =>
  price
    ? [
        `<offer id="${xmlText(id)}" available="${qty > 0}">`,
        tag('vendorCode', article),
        tag('name', name),
        tag('price', price),
        tag('currencyId', 'UAH'),
        groupTag(category),
        ...pictureTags(pictures, origin),
        tag('quantity_in_stock', qty),
        '</offer>',
      ].join('')
    : ''

export default [
  route('GET /api/suppliers/outfeeds', { right: 'suppliers' }, ({ store, origin }) => {
    const { code } =
      store.outgoingFeed.get('epicentr') ??
      store.outgoingFeed.put({ id: 'epicentr', code: publishCode(store, 'outgoingFeed', 'epicentr') })
    return { epicentr: { url: `${origin}/api/suppliers/out/${code}/epicentr.xml`, count: listedOffers(store).length } }
  }),
  route('GET /api/suppliers/out/:code/epicentr.xml', { right: 'public' }, ({ openCode, params, now, origin }) => {
    const { store } = openCode('outgoingFeed', params.code) ?? refuse(404, 'Прайс не знайдено')
    const offers = linesOf(store)
    const lines = offers.map((line) => lineXml(line, origin))
    const bytes = ymlCatalog(store.shop.all()[0]?.name, groupsOf(offers), lines, now)
    return file({ name: 'epicentr.xml', type: 'application/xml; charset=utf-8', bytes, isInline: true })
  }),
]
