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
  mapping: string
}
interface Suggestions {
  query: { ids: string; shop_id: number }
  answer: { items: { id: number; category: CategoryRecord | null }[] }
}

declare module '@/core/api/contract' {
  interface Contract {
    'POST /api/listing/scrape': { body: { url: string }; answer: ScrapedProduct }
    'POST /api/listing/generate': { body: { scraped: ScrapedProduct; photos: string[] }; answer: GeneratedListing }
    'POST /api/listing/find-images': {
      body: { model_name: string; brand: string; title_hints: string[] }
      answer: { images: string[] }
    }

    'GET /api/listing/drafts': { answer: { items: ListingDraftRecord[] } }
    'GET /api/listing/drafts/prom-category/suggest': Suggestions
    'GET /api/listing/drafts/rozetka-category/suggest': Suggestions

    'GET /api/listing/batch': { answer: { items: ListingBatchRecord[] } }
    'POST /api/listing/batch/preview': { body: PriceForm; answer: PriceFilePreview }
    'POST /api/listing/batch/test': { body: PriceForm & { row: number }; answer: { draft: ListingDraftRecord } }
  }
}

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
