/*
 * Serves the public side of landings: the published page, its draft, fonts, the city and branch
 * lists, and incoming orders. A code from the address is opened into a store and a project, and
 * from these the product is put together with the quantity that can still be ordered. Page and
 * order go through the same check of the published landing, so a closed one stops taking orders as
 * soon as it stops being shown. An order is checked against current data and recorded under its
 * form key, so that sending it again gives the same number.
 */
import { formatUah, orderNoLabel } from '@/core/format'
import { splitName } from '@/core/personName'
import { PAYMENT_OPTIONS } from '@/core/vocab/payments'
import { branchNumberIn } from '@/waybills/branchNumber'
import { lineOfCard } from '../../catalogue/ownProducts'
import { SpecialAnswer } from '../../core/answers'
import { commonBeside, type Store } from '../../core/facts'
import { field } from '../../core/fields'
import { sendOut } from '../../core/outbox'
import { playedAnswer } from '../../core/played'
import { type PublicCall, refuse, route } from '../../core/route'
import { wholePhone } from '../../crm/customerFacts'
import { freeStock } from '../../dropship/offeredGoods'
import { noteForm, orderOfForm } from '../../orders/filledForms'
import { arriveOrder, BY_NOVA_POSHTA, type OrderFacts } from '../../orders/orderFacts'
import { inForce } from '../../shops/shopFacts'
import { findBranches, findCities, fullCityName, isNamed, type NpCity, npCity } from '../../waybills/npDirectory'
import { AD_ORDER_TAG, adSettingsOf, isLandingOpen, noteAdOrder, productOfProject, verdictOf } from '../adFacts'
import { type AdProduct, isInStock, withSizes } from '../adProducts'
import { blankLanding } from '../landings/writeLanding'
import { fontBytes } from './fonts'
import { landingPage, missingPage } from './landingPage'

/** As all that he is told later calls it: messages, the payment page, the carrier. */
const toldNumber = ({ order_id }: OrderFacts) => `№${order_id}`

/**
 * Limits only what is shown; which entry the text names is decided on the full list.
 */
const MOST_CHOICES = 30
const ORDER = {
  form_key: field.filled(64),
  name: field.filled(120, 'Вкажіть імʼя'),
  phone: field.text(40),
  city_ref: field.text(64),
  branch_ref: field.text(64),
  utm_content: field.cut(40),
  shown_price: field.amount().optional(),
  /** None from a page that was opened before its goods had sizes. */
  size: field.text(100).optional(),
}

/**
 * Gives undefined when the code doesn't open or when project, landing or product is gone, and the
 * callers answer each of these alike. It doesn't check whether the landing is open, because drafts
 * come through here too.
 */
function landingBy({ openCode, now }: PublicCall, kind: 'landing' | 'landingDraft', code: string | undefined) {
  const opened = openCode(kind, code)
  if (!opened) return undefined
  const { store, target } = opened
  const [project, landing] = [store.adProject.get(target), store.landing.get(target)]
  const product = project && productOfProject(store, project, now)
  if (!project || !landing || !product) return undefined
  const shop = store.shop.get(product.card.shop_id)
  const { qtyToOrder } = freeStock(store)
  // Replaces the card's quantity with what can still be ordered according to its stock row; a card
  // without a row keeps its own. It runs for the product and for each size, so the page and the
  // order check judge stock by the same figure.
  function toOrder<One extends Pick<AdProduct, 'card' | 'qty'>>(one: One): One {
    const row = store.stock.get(one.card.sku)
    return row ? { ...one, qty: qtyToOrder(row) } : one
  }
  const offered = withSizes(toOrder(product), product.name, (product.sizes ?? []).map(toOrder))
  return {
    store,
    project,
    landing,
    product: offered,
    settings: adSettingsOf(store),
    shop: shop && inForce(store, shop),
  }
}

/**
 * Three things must hold: a published config exists, the landing is open and the verdict on the
 * product is not "prohibited". The verdict is worked out on each call, so a product that becomes
 * prohibited closes its page without any change to the landing.
 */
function publishedLanding(call: PublicCall) {
  const found = landingBy(call, 'landing', call.params.slug)
  if (!found?.landing.config || !isLandingOpen(found.landing)) return undefined
  if (verdictOf(found.project, found.product)?.verdict === 'prohibited') return undefined
  return { ...found, config: found.landing.config }
}

/** What the seller's pixel would tell Meta. */
function tellPixel(store: Store, event: string, at: string) {
  const { meta_pixel_id } = adSettingsOf(store)
  if (!meta_pixel_id) return
  const letter = {
    kind: 'webhook',
    to: `Meta, піксель ${meta_pixel_id}`,
    subject: 'Піксель Meta',
    text: event,
  } as const
  sendOut(commonBeside(store), new Date(at), letter)
}

/** Whoever orders here pays on delivery, which some branches don't take. */
const branchesFor = (city: NonNullable<ReturnType<typeof npCity>>, query: string) =>
  findBranches(city, query).filter(({ takesCash }) => takesCash)

export default [
  route('GET /lp/:slug', { right: 'public' }, (call) => {
    const found = publishedLanding(call)
    if (!found) return missingPage()
    tellPixel(found.store, `PageView · ${found.product.name}`, call.at)
    return landingPage({ ...found, orderAddress: `/lp/${found.landing.slug}/order` })
  }),

  route('GET /lp/draft/:code', { right: 'public' }, (call) => {
    // A landing that has no draft yet is shown as a blank one made from its product and template.
    // The null order address marks the page as a draft.
    const found = landingBy(call, 'landingDraft', call.params.code)
    if (!found) return missingPage()
    const config = found.landing.draft_config ?? blankLanding(found.product, found.landing.template)
    return landingPage({ ...found, config, orderAddress: null })
  }),

  route('GET /lp/fonts/:name', { right: 'public' }, ({ params }) => {
    // Browsers may keep a font for 604800 seconds, which is seven days, so a file changed under
    // the same name can take that long to reach a returning visitor.
    const bytes = fontBytes(params.name) ?? refuse(404, 'Не знайдено')
    return new SpecialAnswer((reply) =>
      reply.type('font/woff2').header('cache-control', 'public, max-age=604800').send(bytes),
    )
  }),

  route('GET /lp/places/city', { right: 'public', query: { q: field.cut(100) } }, ({ query }) => {
    const cities = findCities(query.q, true)
    // A name counts only if exactly one city bears it. With two cities of the same name, another
    // is set and named stays undefined, so the buyer has to pick from the list.
    const [named, another] = cities.filter((city) => isNamed(city, query.q))
    const shown = (city: NpCity) => ({ ref: city.ref, name: fullCityName(city) })
    return { items: cities.slice(0, MOST_CHOICES).map(shown), named: named && !another ? shown(named) : undefined }
  }),

  route(
    'GET /lp/places/branch',
    { right: 'public', query: { q: field.cut(100), city: field.cut(64) } },
    ({ query }) => {
      const city = npCity(query.city)
      const branches = city ? branchesFor(city, query.q) : []
      // For the text "17" with №171 first in the list, the numbers differ: named is undefined and
      // is_first_meant is false, so Enter takes nothing. When no number is found in the text, as
      // with a street, the first entry may be taken.
      const number = branchNumberIn(query.q)
      const items = branches.slice(0, MOST_CHOICES).map(({ ref, name }) => ({ ref, name }))
      // №171 is not meant where №17 takes no cash.
      const named = branches[0]?.number === number ? items[0] : undefined
      return { items, named, is_first_meant: number === null || named !== undefined }
    },
  ),

  route('POST /lp/:slug/order', { right: 'public', body: ORDER, maxMb: 1 }, (call) => {
    const { body, at } = call
    const { store, project, product } = publishedLanding(call) ?? refuse(404, 'Ця сторінка вже не приймає замовлень')
    const phone = wholePhone(body.phone)
    const city = npCity(body.city_ref) ?? refuse(400, 'Оберіть місто зі списку')
    // The branch is searched again among those of this city that take cash, so a reference from
    // another city or to a branch without cash on delivery is refused.
    const branch =
      branchesFor(city, '').find(({ ref }) => ref === body.branch_ref) ?? refuse(400, 'Оберіть відділення зі списку')
    const delivery_address = `${fullCityName(city)}, ${branch.name}`
    const buyer = { ...splitName(body.name), phone }

    // For a product with sizes, an order that names no size gets the one whose card is the
    // product's own; a size that is not in the list is refused.
    const chosen = product.sizes
      ? (product.sizes.find(({ card, size }) =>
          body.size === undefined ? card === product.card : size === body.size,
        ) ?? refuse(400, 'Оберіть розмір'))
      : product

    // The project is part of the id, so equal keys from two landings don't meet. The page makes
    // its key once per load and sends it with each try.
    const form = { id: `${project.id} ${body.form_key}`, goods: chosen.card.sku }
    // This must come before the checks of stock and price. If the answer to the first try was lost
    // and that order took the last piece, the second try would otherwise hear that the goods are
    // gone, although the order exists.
    const earlier = orderOfForm(store, { ...form, buyer, delivery_address }, at)
    if (earlier) return { number: toldNumber(earlier) }
    if (!isInStock(chosen) || !(chosen.price > 0)) refuse(409, 'На жаль, товар уже закінчився')
    const { price } = chosen
    // Suppose the page showed 500 and the price is now 550: the order is refused with 550 in the
    // answer, the page displays it, and the next press sends 550 and passes. An order without a
    // shown price skips this check.
    if (body.shown_price !== undefined && body.shown_price !== price) {
      const message = `Ціна щойно змінилася: тепер ${formatUah(price, { digits: 'exact' })}. Якщо вона вам підходить, замовте ще раз.`
      refuse(409, { message, price })
    }

    // The price of the line comes from the chosen card and not from the request; the buyer's
    // figure serves only for the comparison above.
    const order = arriveOrder(
      store,
      {
        marketplace: 'manual',
        shop_id: product.card.shop_id,
        status: 'pending',
        client_first_name: buyer.first_name,
        client_last_name: buyer.last_name,
        phone,
        ...BY_NOVA_POSHTA,
        delivery_address,
        payment_option_name: PAYMENT_OPTIONS.cod,
        tags: [AD_ORDER_TAG],
        lines: [{ ...lineOfCard(chosen.card, 1), price }],
      },
      at,
    )
    noteAdOrder(store, order, project.id, body.utm_content)
    // Ties the form to its order, which is what lets the lookup above find it when the same form
    // comes again.
    noteForm(store, form, order)
    // Reached only by a new order, since a repeated form has already returned; one purchase is
    // thus told once.
    tellPixel(store, `Purchase · ${orderNoLabel(order)} · ${formatUah(price)}`, at)
    return playedAnswer({ number: toldNumber(order) }, body.name)
  }),
]
