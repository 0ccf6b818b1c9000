import { DEFAULT_TEMPLATE, type StorefrontTemplate } from '@/catalogue/storefront'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { publishCode, withdrawCode } from '../core/publicCodes'

/** How a shop offers its own catalogue; `id` is the shop's. */
interface StorefrontFacts {
  id: number
  slug: string | null
  template: string
  hide_oos: boolean
  /** «Без оплати»: who orders there pays the carrier, whatever the ФОП takes elsewhere. */
  takes_no_cards?: boolean
  tg_channel: string | null
  /** How often the seller's site was imported. */
  imports: number
}
declare module '../core/facts' {
  interface Facts {
    storefront: StorefrontFacts
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    /** A slug opens one shop. */
    storefront: number
  }
}

export const TEMPLATES: readonly (StorefrontTemplate & { theme: string })[] = [
  {
    key: 'clean',
    name: 'Чистий',
    desc: 'Світле тло, у центрі уваги — фото',
    swatch: ['#f7f6f3', '#ffffff', '#5b5bd6'],
    theme: 'light',
  },
  {
    key: 'night',
    name: 'Нічний',
    desc: 'Темне тло для техніки й прикрас',
    swatch: ['#101014', '#26262f', '#8d8df5'],
    theme: 'dark',
  },
  {
    key: 'auto',
    name: 'Як у покупця',
    desc: 'Світлий чи темний — за його телефоном',
    swatch: ['#f7f6f3', '#101014', '#5b5bd6'],
    theme: 'auto',
  },
]

export const storefrontOf = (store: Store, id: number): StorefrontFacts =>
  store.storefront.get(id) ?? {
    id,
    slug: null,
    template: DEFAULT_TEMPLATE,
    hide_oos: false,
    tg_channel: null,
    imports: 0,
  }

export const changeStorefront = (store: Store, id: number, change: Partial<Omit<StorefrontFacts, 'id' | 'slug'>>) =>
  store.storefront.put({ ...storefrontOf(store, id), ...change })

/** The old address is free for anybody from now on. */
export function moveStorefront(store: Store, id: number, slug: string | null) {
  const before = storefrontOf(store, id)
  if (before.slug) withdrawCode(store, 'storefront', before.slug)
  if (slug) publishCode(store, 'storefront', id, slug)
  store.storefront.put({ ...before, slug })
}

export const closeStorefront = on('shop.removed', ({ store, shop }) => {
  moveStorefront(store, shop.id, null)
  store.storefront.remove(shop.id)
  for (const { id } of store.sizedProduct.where('shop_id', shop.id)) store.sizedProduct.remove(id)
})
