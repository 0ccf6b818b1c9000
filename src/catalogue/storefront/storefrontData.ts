import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { PublicStorefront, StorefrontOrder } from '../storefront'

export const useStorefront = (slug: string) => useRead<PublicStorefront>(`/api/storefront/${slug}`)

export const sendStorefrontOrder = (slug: string, order: StorefrontOrder) =>
  sendJson<{ pay_url?: string }>('POST', `/api/storefront/${slug}/order`, order)
