import { declareGaps } from '@/core/api/contract'
import type { PublicStorefront, StorefrontOrder } from './storefront'

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/storefront/:slug': { answer: PublicStorefront }
    /** Without `pay_url` the seller settles the payment with the buyer. */
    'POST /api/storefront/:slug/order': { body: StorefrontOrder; answer: { pay_url?: string } }
  }
}

declareGaps({
  'GET /api/storefront/:slug': {
    shop_name: '',
    theme: 'auto',
    items: [
      { images: [], image_url: null, price: null, qty: 0, variations: [{ sku: '', size: '', qty: 0, price: null }] },
    ],
  },
})
