import {
  type AdModerationRecord,
  type AdProjectRecord,
  type AdSettingsRecord,
  EMPTY_AD_SETTINGS,
} from '@/ads/adProject'
import type { LandingConfig } from '@/ads/landingConfig'
import { on } from '../core/events'
import { commonBeside, type Store } from '../core/facts'
import { findCode, publishCode, withdrawCode } from '../core/publicCodes'
import type { OrderFacts } from '../orders/orderFacts'
import { articleNow, isTold, sellingCard } from '../stock/cardFacts'
import { type AdProduct, adProductOf, withSizes } from './adProducts'
import { productVerdict } from './moderation'
import { slugOf } from './slugs'

export interface AdProjectFacts {
  id: number
  /** The card that it advertises: `store.listing.get(listing_id)`. */
  listing_id: string
  sku: string
  shop_id: number
  created_at: string
  /** The operator's own verdict, which holds over the word list. */
  overruled?: AdModerationRecord
}

interface LandingFacts {
  /** That of its project. */
  id: number
  slug: string
  /** The unguessable part of the draft's address. */
  draft_code: string
  template: string
  draft_config: LandingConfig | null
  /** What is published. */
  config: LandingConfig | null
  published_at: string | null
  disabled_by_admin: boolean
}

/** Where an order came from. It stays when the project is deleted. */
interface AdOrderFacts {
  /** That of the order. */
  id: number
  project_id: number
  creative_id: number | null
}

export interface BlockedAdAttempt {
  id: number
  created_at: string
  name: string
  sku: string
  image: string
  moderation: AdModerationRecord
}

declare module '../core/facts' {
  interface Facts {
    adProject: AdProjectFacts
    /** The operator's verdict on a deleted project, by its article: the next project for those goods takes it over. */
    keptVerdict: { id: string; overruled: AdModerationRecord }
    landing: LandingFacts
    adOrder: AdOrderFacts
    adSettings: AdSettingsRecord & { id: 'current' }
    blockedAdAttempt: BlockedAdAttempt
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    /** Both lead to the project's id. */
    landing: number
    landingDraft: number
  }
}

export const AD_ORDER_TAG = 'реклама'

export function adSettingsOf(store: Store): AdSettingsRecord {
  const { meta_pixel_id, landing_phone, ship_cutoff, warranty_text } =
    store.adSettings.get('current') ?? EMPTY_AD_SETTINGS
  return { meta_pixel_id, landing_phone, ship_cutoff, warranty_text }
}

/** Slugs are shared by all accounts. No single letter is left at their end. */
function freeSlug(store: Store, name: string): string {
  const base = slugOf(name).replace(/(-[a-z])+$/, '')
  let slug = base
  for (let serial = 2; findCode(commonBeside(store), 'landing', slug); serial++) slug = `${base}-${serial}`
  return slug
}

/** A new project has its landing's address at once, and no draft yet. */
export function createProject(store: Store, { card, name }: AdProduct, at: string): AdProjectFacts {
  const id = store.adProject.nextId()
  const goods = card.sku || card.id
  const overruled = store.keptVerdict.get(goods)?.overruled
  store.keptVerdict.remove(goods)
  store.landing.put({
    id,
    slug: publishCode(store, 'landing', id, freeSlug(store, name)),
    draft_code: publishCode(store, 'landingDraft', id),
    template: 'clean',
    draft_config: null,
    config: null,
    published_at: null,
    disabled_by_admin: overruled?.verdict === 'prohibited',
  })
  return store.adProject.put({
    id,
    listing_id: card.id,
    sku: card.sku,
    shop_id: card.shop_id,
    created_at: at,
    overruled,
  })
}

/** Its orders, creatives and campaigns stay. */
export function removeProject(store: Store, id: number) {
  const project = store.adProject.get(id)
  if (project?.overruled) store.keptVerdict.put({ id: project.sku || project.listing_id, overruled: project.overruled })
  const landing = store.landing.get(id)
  if (landing) {
    withdrawCode(store, 'landing', landing.slug)
    withdrawCode(store, 'landingDraft', landing.draft_code)
  }
  store.landing.remove(id)
  store.adProject.remove(id)
}

/** What advertises the goods of this row, also since they had another article. */
export const projectsOf = (store: Store, sku: string) =>
  store.adProject.all().filter((project) => articleNow(store, project.sku) === sku)

/** Nothing once the product is deleted. */
export function productOfProject(store: Store, project: AdProjectFacts, now: Date): AdProduct | undefined {
  const known = store.listing.get(project.listing_id)
  const sku = known?.sku ?? articleNow(store, project.sku)
  // Its marketplace may have been disconnected since, or have moved to another ФОП.
  const card = known && isTold(store, known) ? known : sellingCard(store, sku, { shopId: project.shop_id })
  if (!card) return undefined
  const model = store.sizedProduct.all().find(({ sizes }) => sizes.some((one) => one.card === card.id))
  const sizes = (model?.sizes ?? []).flatMap(({ size, card: id }) => {
    const sized = store.listing.get(id)
    return sized ? [{ ...adProductOf(store, sized, now), size }] : []
  })
  return withSizes(adProductOf(store, card, now), model?.name_uk ?? card.name, sizes)
}

/** Buyers go on coming from paid advertisements: another ФОП that sells the goods takes their orders, else nobody does. */
export const landingsOutliveShop = on('shop.removed', ({ store, shop, at }) => {
  for (const project of store.adProject.where('shop_id', shop.id)) {
    const card = productOfProject(store, project, new Date(at))?.card
    if (!card) {
      removeProject(store, project.id)
      continue
    }
    store.adProject.put({ ...project, listing_id: card.id, shop_id: card.shop_id })
    for (const campaign of store.adCampaign.where('project_id', project.id))
      store.adCampaign.put({ ...campaign, shop_id: card.shop_id })
  }
})

export const verdictOf = (project: AdProjectFacts | undefined, product: AdProduct | undefined) =>
  project?.overruled ?? (product && productVerdict(product))

export const landingUrl = (origin: string, { slug }: LandingFacts) => `${origin}/lp/${slug}`
export const draftUrl = (origin: string, { draft_code }: LandingFacts) => `${origin}/lp/draft/${draft_code}`
export const isLandingOpen = (landing: LandingFacts | undefined) =>
  Boolean(landing?.published_at && !landing.disabled_by_admin)

/** `utmContent` is a creative's number as its link carries it ("07"); an unknown one ties the order to the project alone. */
export function noteAdOrder(store: Store, order: Pick<OrderFacts, 'id'>, project_id: number, utmContent = '') {
  const creative_id = store.creative.get(Number(utmContent))?.id ?? null
  store.adOrder.put({ id: order.id, project_id, creative_id })
}

export function projectRecord(
  call: { store: Store; now: Date; origin: string },
  project: AdProjectFacts,
): AdProjectRecord {
  const { store, now, origin } = call
  const product = productOfProject(store, project, now)
  const landing = store.landing.get(project.id)
  return {
    id: project.id,
    product: {
      name: product?.name ?? '',
      sku: product?.sku ?? '',
      price: product?.price ?? null,
      image: product?.image ?? '',
    },
    orders: store.adOrder.where('project_id', project.id).filter(({ id }) => store.order.get(id)).length,
    landing: landing
      ? {
          slug: landing.slug,
          template: (landing.config ?? landing.draft_config ?? landing).template,
          preview_url: (landing.published_at ? landingUrl : draftUrl)(origin, landing),
          published_at: landing.published_at,
          disabled_by_admin: landing.disabled_by_admin,
        }
      : null,
    moderation: verdictOf(project, product),
  }
}
