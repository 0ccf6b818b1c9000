import { declareGaps, type Gaps } from '@/core/api/contract'
import type { ManualOrderItem, ManualOrderRequest } from './manualOrder'
import type { ManualProductBody, ManualProductRecord, ProductVariation } from './manualProduct'
import type { CategoryMatchRecord, CategoryRecord, PromGroupRecord } from './marketCategories'
import type { PricingRules } from './pricingRules'
import type { KitComponent, KitList, ProductKitRecord, SavedKit } from './productKit'
import type { SkuUnifyList, UnifyResult, UnifyTier } from './skuUnify'
import type {
  FeedImportResult,
  StorefrontPaymentSettings,
  StorefrontSettings,
  TelegramChannelSettings,
} from './storefront'
import type {
  FeedPreviewRecord,
  OfferFilter,
  OfferId,
  OfferList,
  OutgoingFeedRecord,
  PublishResultRecord,
  SupplierFeedRecord,
  SupplierOfferRecord,
  Tying,
} from './supplierFeed'
import type { SelectionKey, TrackedProductList } from './trackedProducts'

interface Kit {
  sku: string
  components: KitComponent[]
}

interface NewProduct extends Partial<Omit<ManualProductBody, 'variations'>> {
  name_uk: string
  image_url?: string | null
  variations?: Partial<ProductVariation>[] | null
}
interface NewOrder extends Partial<Omit<ManualOrderRequest, 'customer'>> {
  customer?: Partial<ManualOrderRequest['customer']>
  items: ManualOrderItem[]
  delivery_option_name?: string
  discount?: number
  /** The goods are paid and handed over already. */
  instant?: boolean
  pos?: boolean
}
/** A key that is left out stays as it is stored. */
interface PaymentKeys {
  shop_id?: number
  provider: string | null
  mono_acquire_token?: string
  wfp_account?: string
  wfp_secret?: string
  liqpay_public_key?: string
  liqpay_private_key?: string
}
interface Offers {
  offer_ids: readonly OfferId[]
}
interface CategoryMatches {
  body: Offers & { shop_id: number }
  answer: { categories?: CategoryMatchRecord[] }
}
type Published = Partial<PublishResultRecord>

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/manual/products': { answer: { items: ManualProductRecord[] } }
    /** Without a shop it goes to the first one that the person may use. */
    'POST /api/manual/products': { body: NewProduct }
    'PATCH /api/manual/products/:id': { body: ManualProductBody }
    'DELETE /api/manual/products/:id': { query: { shop_id: number } }
    'POST /api/manual/products/:id/generate-post': { body: { shop_id: number }; answer: { caption: string } }
    'POST /api/manual/products/:id/publish-tg': { body: { shop_id: number; caption: string } }

    /** With the picture, in a form. */
    'POST /api/manual/upload-image': { answer: { url?: string } }
    'POST /api/manual/orders': {
      body: NewOrder
      /** `untold_places`: the marketplaces that have not taken yet how many are left. */
      answer: { id?: number; untold_places?: string[] }
    }

    'GET /api/products/selection': {
      /** `keys_only` gives only `keys`, of everything that is found. */
      query: Partial<Record<'shop_id' | 'marketplace' | 'q', string | number>> & {
        keys_only?: number
        limit?: number
        offset?: number
        counts?: number
      }
      answer: TrackedProductList & { keys?: SelectionKey[] }
    }
    'POST /api/products/selection': { body: { include: string[]; exclude: string[] } }

    'GET /api/manual/storefront': { answer: StorefrontSettings }
    'POST /api/manual/storefront': { body: { slug: string }; answer: { slug: string } }
    'DELETE /api/manual/storefront': object
    'POST /api/manual/storefront/template': { body: { template: string } }
    'POST /api/manual/storefront/hide-oos': { body: { hide: boolean } }
    'GET /api/manual/payments': { answer: StorefrontPaymentSettings }
    'POST /api/manual/payments': { body: PaymentKeys }
    'GET /api/manual/tg-channel': { answer: TelegramChannelSettings }
    'POST /api/manual/tg-channel': { body: { channel: string } }
    'POST /api/manual/import-feed': { body: { feed_url: string }; answer: FeedImportResult }

    'GET /api/product-kits': { answer: KitList }
    'POST /api/product-kits': { body: Kit; answer: SavedKit }
    'PUT /api/product-kits': { body: Kit; answer: SavedKit }
    'DELETE /api/product-kits': { query: { sku: string } }

    'GET /api/sku-unify': {
      query: { source: string; tier?: UnifyTier | 'all'; limit: number; q?: string; refresh?: true }
      answer: SkuUnifyList
    }
    'POST /api/sku-unify/confirm': {
      body: {
        source: string
        pairs: { shop_id: number; product_id: number; sku: string }[]
        min_confidence: number | null
      }
      answer: UnifyResult
    }
    'POST /api/sku-unify/prom-ids': { body: { source: string }; answer: UnifyResult }

    'GET /api/listing/prom-groups': { query: { shop_id: number }; answer: { groups: PromGroupRecord[] } }
    'GET /api/listing/prom-categories': { query: { q: string }; answer: { items: CategoryRecord[] } }

    'GET /api/suppliers/feeds': { answer: { feeds: SupplierFeedRecord[] } }
    'POST /api/suppliers/feeds': { body: PricingRules & { url: string; name: string | null }; answer: { id: number } }
    'PATCH /api/suppliers/feeds/:id': { body: PricingRules & { url: string; name: string | null; enabled: boolean } }
    'DELETE /api/suppliers/feeds/:id': { query: { zero_stock: string } }
    'POST /api/suppliers/feeds/:id/refresh': { query: { force: string } }
    'GET /api/suppliers/outfeeds': { answer: { epicentr?: OutgoingFeedRecord } }
    'POST /api/suppliers/preview': { body: { url: string }; answer: FeedPreviewRecord }
    'GET /api/suppliers/feeds/:id/items': {
      /** `v` changes whenever the feed does. */
      query: { q: string; filter: OfferFilter; page: number; per_page: number; v?: string }
      answer: OfferList
    }
    'POST /api/suppliers/feeds/:id/link-suggested': { body?: Tying; answer: { linked: number } }
    /** Without `sku` it unlinks. */
    'POST /api/suppliers/feeds/:id/link': {
      body: Tying & { offer_id: OfferId; sku: string | null; zero_stock: boolean }
    }
    'POST /api/suppliers/feeds/:id/own-price': { body: { offer_id: OfferId; own_price: number | null } }
    'POST /api/suppliers/feeds/:id/prom-categories': CategoryMatches
    'POST /api/suppliers/feeds/:id/rozetka-categories': CategoryMatches
    'GET /api/suppliers/rozetka-categories/search': {
      query: { shop_id: number; q: string }
      answer: { items?: CategoryRecord[] }
    }
    'POST /api/suppliers/feeds/:id/publish-prom': {
      body: Offers & { shop_id: number; group_id: number; category_map: Record<string, number> }
      answer: Published
    }
    'POST /api/suppliers/feeds/:id/rozetka': {
      body: Offers & { shop_id: number; category_map: Record<string, CategoryRecord> }
      answer: Published
    }
    'POST /api/suppliers/feeds/:id/marketplace': { body: Offers & { mp: 'epicentr'; on: boolean }; answer: Published }
  }
}

const KIT: Gaps<ProductKitRecord> = { name: '', available: 0, qty: null, components: [{ name: '', stock: null }] }
const OFFER: Gaps<SupplierOfferRecord> = {
  name: '',
  sku: null,
  picture: null,
  photos: 0,
  category: null,
  price: null,
  prev_price: null,
  target_price: null,
  own_price: null,
  qty: null,
  linked_sku: null,
  suggest_sku: null,
  suggest_qty: null,
  suggest_price: null,
  sync_note: null,
  prom_status: null,
  prom_error: null,
  rz_status: null,
  rz_error: null,
}
const UNIFIED = { linked: 0, rozetka: 0 }

declareGaps({
  'GET /api/manual/products': {
    items: [
      {
        name_uk: '',
        name_ru: null,
        sku: null,
        price: null,
        qty: 0,
        description: null,
        images: [],
        image_url: null,
        variations: [{ size: '', sku: '', price: null, qty: 0 }],
      },
    ],
  },
  'POST /api/manual/products/:id/generate-post': { caption: '' },
  'GET /api/manual/storefront': { slug: null, template: null, templates: [], hide_oos: false },
  'GET /api/manual/payments': { provider: null, wfp_account: null, mono_set: false, wfp_set: false },
  'GET /api/manual/tg-channel': { channel: null, has_bot: false },
  'POST /api/manual/import-feed': {
    imported: 0,
    updated: 0,
    total: 0,
    duplicates_count: 0,
    duplicates: [],
    on_marketplaces: 0,
  },
  'GET /api/product-kits': { items: [KIT], stock_sync_enabled: true },
  'GET /api/sku-unify': {
    stats: { source_total: 0, prom_total: 0, linked: 0, sure: 0, likely: 0, check: 0, no_pair: 0 },
    items: [{ prom_name: '', prom_image: '', prom_sku: '', source_name: '', reason: '' }],
    total: 0,
    sources: [],
    prom_shops: [],
  },
  'POST /api/sku-unify/confirm': UNIFIED,
  'POST /api/sku-unify/prom-ids': UNIFIED,
  'GET /api/listing/prom-groups': { groups: [{ parent_id: null }] },
  'GET /api/listing/prom-categories': { items: [] },
  'GET /api/suppliers/feeds': {
    feeds: [
      {
        name: null,
        last_error: null,
        last_fetched_at: null,
        last_synced_at: null,
        markup_pct: null,
        markup_fixed: null,
        min_price: null,
        available_qty: null,
        qty_reserve: null,
        items: 0,
        available: 0,
        linked: 0,
        gone: 0,
      },
    ],
  },
  'GET /api/suppliers/feeds/:id/items': { items: [OFFER], total: 0, suggested: 0 },
  'POST /api/suppliers/feeds/:id/link-suggested': { linked: 0 },
})
