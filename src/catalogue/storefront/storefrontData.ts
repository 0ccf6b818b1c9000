import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { StorefrontOrder } from '../storefront'
import '../storefrontContract'

export const useStorefront = (slug: string) => useRead(at('/api/storefront/:slug', { slug }))

export const sendStorefrontOrder = (slug: string, order: StorefrontOrder) =>
  sendJson('POST', at('/api/storefront/:slug/order', { slug }), order)
