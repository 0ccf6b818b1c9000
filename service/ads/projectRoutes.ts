/*
 * Serves ad projects, the products that could become one, and the advertising settings. Creating a
 * project leads from the listing to its product, through the moderation check, to either the
 * project already there or a new one. The order of those checks decides which refusal the user
 * sees.
 */
import { type AdCandidateRecord, type AdProjectRecord, MOST_CANDIDATES, WARRANTY_LIMIT } from '@/ads/adProject'
import { mayUseShop } from '@/core/access'
import { accountOf, storeOf } from '../core/facts'
import { field } from '../core/fields'
import { Refusal, refuse } from '../core/refusal'
import type { RouteCall } from '../core/route'
import { wholePhone } from '../crm/customerFacts'
import { adSettingsOf, createProject, projectRecord, projectsOf, removeProject, verdictOf } from './adFacts'
import { type AdProduct, adProductOf, adProducts, isInStock } from './adProducts'
import { adsRoute, askedProject } from './adsRoute'

/** The attempt is kept for the operator although the request fails. */
function refuseProhibited({ store, at }: RouteCall, product: AdProduct) {
  const { name, sku, image, card } = product
  const moderation = verdictOf(projectsOf(store, card.sku)[0], product)
  // Any other verdict, or none, lets the caller go on; only a prohibited product ends the request
  // here.
  if (moderation?.verdict !== 'prohibited') return
  // The callback writes through the store it is handed, not through the request's own, which
  // serves only to name the account.
  throw new Refusal(400, `Цей товар заборонено рекламувати: ${moderation.category || moderation.reason}`, {
    trace: (open) => {
      const { blockedAdAttempt } = storeOf(open, accountOf(store))
      blockedAdAttempt.put({ id: blockedAdAttempt.nextId(), created_at: at, name, sku, image, moderation })
    },
  })
}

const NEW_PROJECT = { product_marketplace: field.filled(40), product_id: field.id() }
const SETTINGS = {
  meta_pixel_id: field.text(40).default(''),
  landing_phone: field.text(40).default(''),
  ship_cutoff: field.text(10).default(''),
  warranty_text: field.text(WARRANTY_LIMIT).default(''),
}

export default [
  adsRoute('GET /api/ads/projects', {}, (call) => ({
    items: call.store.adProject
      .all()
      .filter(({ shop_id }) => call.isShopShown(shop_id))
      .sort((one, other) => other.id - one.id)
      .map((project) => projectRecord(call, project)),
  })),

  adsRoute('GET /api/ads/projects/:id', {}, (call) => projectRecord(call, askedProject(call, call.params.id))),

  adsRoute('POST /api/ads/projects', { body: NEW_PROJECT }, (call): AdProjectRecord => {
    const { store, body, user, now, at } = call
    // Id, marketplace and the right to use the shop must all match. A listing in a shop closed to
    // the user therefore gets the same 404 as one that does not exist.
    const card =
      store.listing
        .where('product_id', body.product_id)
        .find(({ marketplace, shop_id }) => marketplace === body.product_marketplace && mayUseShop(user, shop_id)) ??
      refuse(404, 'Товар не знайдено')
    const product = adProductOf(store, card, now)
    // Comes before the search for a known project, so a prohibited product is refused even if it
    // already has one.
    refuseProhibited(call, product)
    const known = projectsOf(store, card.sku).find(({ shop_id }) => call.isShopShown(shop_id))
    // Asking again for the same product returns its project instead of a second one. This precedes
    // the checks below, so a project stays reachable after its product has sold out or lost its
    // photo.
    if (known) return projectRecord(call, known)
    // The negated comparison also catches a price that is NaN, which `price <= 0` would let
    // through.
    if (!product.image || !(product.price > 0)) refuse(400, 'Для реклами товару потрібні фото і ціна')
    if (!isInStock(product)) refuse(400, 'Товару немає в наявності')
    return projectRecord(call, createProject(store, product, at))
  }),

  adsRoute('DELETE /api/ads/projects/:id', {}, (call) =>
    removeProject(call.store, askedProject(call, call.params.id).id),
  ),

  adsRoute('GET /api/ads/products', { query: { q: field.cut(100) } }, (call) => ({
    items: adProducts(call, call.query.q)
      .filter(({ image }) => image)
      .slice(0, MOST_CANDIDATES)
      .map((product): AdCandidateRecord => {
        // Runs after the cut to `MOST_CANDIDATES`, so verdicts are worked out only for products
        // that are returned. Prohibited ones stay in the list and carry their verdict.
        const { card, name, sku, price, image, qty } = product
        const moderation = verdictOf(projectsOf(call.store, card.sku)[0], product)
        return {
          marketplace: card.marketplace,
          id: card.product_id,
          name,
          sku,
          qty: qty ?? 1,
          price,
          image,
          moderation,
        }
      }),
  })),

  adsRoute('GET /api/ads/settings', {}, ({ store }) => adSettingsOf(store)),

  adsRoute('PUT /api/ads/settings', { body: SETTINGS }, ({ store, body }) => {
    // Both patterns accept an empty string, since that is how a setting is cleared.
    if (!/^\d{0,20}$/.test(body.meta_pixel_id)) refuse(400, 'ID пікселя — лише цифри')
    // Hours need two digits: 09:30 and 23:59 pass, 9:30 and 24:00 do not.
    if (!/^(([01]\d|2[0-3]):[0-5]\d)?$/.test(body.ship_cutoff)) refuse(400, 'Час відправки — у форматі 15:00')
    // An empty phone skips the check and is saved as it is.
    const landing_phone = body.landing_phone && wholePhone(body.landing_phone, 'Телефон — у форматі +380XXXXXXXXX')
    // The fixed id keeps the settings in a single row. The body's defaults fill whatever the
    // request omits, so a missing field is saved as empty and not left as it was.
    store.adSettings.put({ ...body, landing_phone, id: 'current' })
    return adSettingsOf(store)
  }),
]
