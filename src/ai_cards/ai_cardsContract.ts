/*
 * Describes the listing requests: for each method and path, what is sent and what comes back. The
 * types are merged into the shared Contract interface, so they exist for the compiler alone. The
 * declareGaps call at the end is different: it runs when the module is loaded and registers empty
 * values for fields of the answers, so a type-only import would leave it out.
 */
import type { CategoryRecord } from '@/catalogue/marketCategories'
import { declareGaps, type Gaps, orNamed } from '@/core/api/contract'
import type { ListingDraftRecord } from './listingDraft'
import type { ListingBatchRecord, PriceFilePreview } from './priceBatch'
import type { GeneratedListing, ScrapedProduct } from './productCard'

/** Sent with the file, in a form. */
interface PriceForm {
  markup_pct: number
  round_mode: string
  use_rrp: boolean
  /**
   * Text, because a form carries it; the preview's answer has an object under the same name.
   */
  mapping: string
}
interface CardFormat {
  aspect_ratio: string
  resolution: string
}
/** What a seller may change in the list of drafts. */
export type DraftChange = Partial<
  Pick<ListingDraftRecord, 'price' | 'sku' | 'quantity' | 'title_ru' | 'description_ru' | 'keywords_ru'> & {
    /**
     * null can be sent and differs from leaving the field out: JSON keeps a null but drops an
     * undefined.
     */
    rz_price_old: number | null
    color: string
    brand: string
  }
>
/** The builder's card; without a number it becomes a new draft. */
export interface SavedCard extends Partial<Pick<ListingDraftRecord, 'titles' | 'description' | 'keywords'>> {
  /**
   * Must be given, even as null, so a caller cannot make a new draft by forgetting the number.
   */
  id: number | null
  source_url: string | null
  title: string
  characteristics?: Record<string, string>
  photos: string[]
  photos_only?: boolean
  /** The draft's photos as this window knows them. */
  base_photos?: string[] | null
}
/**
 * The category type is left open because the two marketplaces differ: Prom is sent a number,
 * Rozetka a whole CategoryRecord.
 */
export interface Publication<Category> {
  ids: number[]
  shop_id: number
  categories: Record<number, Category>
}
interface Suggestions {
  /**
   * Several ids travel as one string, since this is a query and not a body.
   */
  query: { ids: string; shop_id: number }
  /**
   * An item may come without a category, so callers have to handle null.
   */
  answer: { items: { id: number; category: CategoryRecord | null }[] }
}

/**
 * Merging works by module name: this has to be the same module that declares Contract, or the
 * entries would not reach it.
 */
declare module '@/core/api/contract' {
  interface Contract {
    'POST /api/listing/scrape': { body: { url: string }; answer: ScrapedProduct }
    'POST /api/listing/generate': { body: { scraped: ScrapedProduct; photos: string[] }; answer: GeneratedListing }
    'POST /api/listing/find-images': {
      body: { model_name: string; brand: string; title_hints: string[] }
      answer: { images: string[] }
    }

    'POST /api/listing/card-prompt': {
      /**
       * `extra` is sent as null when there is none, while an undefined reference_url vanishes from
       * the JSON. Both keys must still be written out by the caller, so neither is forgotten
       * unnoticed.
       */
      body: CardFormat & {
        characteristics: string
        card_type: string
        extra: string | null
        marketplace: string
        reference_url: string | undefined
        ref_count: number
        slot: string
      }
      answer: { prompt: string }
    }
    'POST /api/listing/card': {
      /**
       * Takes a prompt, as the card-prompt request above answers one, and the same format fields,
       * so both requests can be given one CardFormat.
       */
      body: CardFormat & { prompt: string; reference_urls: string[] }
      answer: { image_b64: string; provider: string }
    }

    'GET /api/listing/drafts': { answer: { items: ListingDraftRecord[] } }
    'POST /api/listing/drafts': { body: SavedCard; answer: { id?: number; warnings?: string[] | null } }
    'PATCH /api/listing/drafts/:id': { body: DraftChange }
    'DELETE /api/listing/drafts/:id': object
    'POST /api/listing/drafts/photo': { body: { source: string }; answer: { url: string } }
    'GET /api/listing/drafts/prom-category/suggest': Suggestions
    'GET /api/listing/drafts/rozetka-category/suggest': Suggestions
    'GET /api/listing/drafts/rozetka-category/search': {
      query: { shop_id: number; q: string }
      answer: { items?: CategoryRecord[] }
    }
    'POST /api/listing/drafts/publish': {
      /**
       * group_id belongs to Prom alone; the Rozetka request further down has no such field.
       */
      body: Publication<number> & { group_id: number }
      answer: { count: number; queued?: boolean }
    }
    'GET /api/listing/drafts/publish/status': {
      query: { import_id: string }
      /**
       * The items are unknown, so their contents must be checked before use; the same goes for
       * `skipped` in the Rozetka answer.
       */
      answer: { done: boolean; status: string; items?: unknown[] }
    }
    'POST /api/listing/drafts/publish/rozetka': {
      body: Publication<CategoryRecord>
      answer: { count: number; skipped?: unknown[] }
    }

    'GET /api/listing/batch': { answer: { items: ListingBatchRecord[] } }
    'POST /api/listing/batch': { body: PriceForm & { skip_first: boolean } }
    'POST /api/listing/batch/:id/pause': object
    'POST /api/listing/batch/:id/resume': object
    'POST /api/listing/batch/:id/cancel': object
    'POST /api/listing/batch/preview': { body: PriceForm; answer: PriceFilePreview }
    'POST /api/listing/batch/test': { body: PriceForm & { row: number }; answer: { draft: ListingDraftRecord } }
  }
}

/**
 * Shared by the drafts list and the batch test, so a draft is filled in alike from both. There is
 * no value for `id`. Lists become [] and texts '', which lets code loop or measure without a
 * check, while null marks what is absent, such as a price: a 0 there would read as a real price.
 */
const DRAFT: Gaps<ListingDraftRecord> = {
  title: '',
  titles: [],
  description: '',
  characteristics: null,
  keywords: [],
  photos: [],
  source_url: null,
  price: null,
  sku: '',
  quantity: 0,
  missing: [],
  title_ru: '',
  description_ru: '',
  keywords_ru: [],
  prom_import_id: null,
  prom_import_error: null,
  published_at: null,
  published_shop_id: null,
  prom_category: null,
  prom_discount: null,
  rozetka: null,
}

// The keys repeat those of the Contract above, so a renamed path has to be changed in both places.
// Requests that answer with no more than a count or a status have no entry.
declareGaps({
  'POST /api/listing/scrape': { title: '', description: '', images: [], price: null, currency: null, specs: {} },
  'POST /api/listing/generate': { title_variants: [], description: '', specs: {}, keywords: [], warnings: [] },
  'POST /api/listing/find-images': { images: [] },
  'GET /api/listing/drafts': { items: orNamed('drafts', [DRAFT]) },
  'GET /api/listing/drafts/prom-category/suggest': { items: [] },
  'GET /api/listing/drafts/rozetka-category/suggest': { items: [] },
  'GET /api/listing/batch': { items: [{ filename: '', total: 0, done: 0, failed: 0 }] },
  'POST /api/listing/batch/preview': {
    mapping: {},
    fields: [],
    header: [],
    sample: [{ pictures: [], sku: '', name: '', qty: null, price: null, sale_price: null }],
  },
  'POST /api/listing/batch/test': { draft: DRAFT },
})
