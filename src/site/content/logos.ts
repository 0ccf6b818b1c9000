/*
 * Chooses image paths for partners by domain and for integrations by slug. Both lookups start in a
 * fixed table and fall back to siteIcon, which fills in the address of the favicon service or,
 * when none is configured, picks a local mark.
 */
import { FAVICON_SERVICE } from '@/core/ownPages'
import type { IntegrationEntry } from './integrationGroups'

type Table = Readonly<Record<string, string>>

export const LANDING_LOGOS: Table = {
  'novaposhta.ua': '/brands/app/novaposhta.png',
  'prom.ua': '/brands/app/prom.png',
  'checkbox.ua': '/brands/app/checkbox.png',
  'kasta.ua': '/brands/app/kasta.png',
  'rozetka.com.ua': '/brands/app/rozetka.png',
  'olx.ua': '/brands/app/olx.png',
  'telegram.org': '/brands/app/telegram.png',
  'monobank.ua': '/brands/app/monobank.png',
  'epicentrk.ua': '/brands/app/epicentr.png',
  'novapay.ua': '/brands/app/novapay.png',
}

/** What stands in for a site's icon while no favicon service is named. */
const OWN_MARKS: Table = {
  'ukrposhta.ua': '/brands/app/ukrposhta.png',
  'vchasno.ua': '/brands/app/vchasno-edo.png',
  'woocommerce.com': '/brands/app/woocommerce.png',
}

function siteIcon(domain: string, size: number): string {
  if (!FAVICON_SERVICE) return OWN_MARKS[domain] ?? '/brands/app/api.svg'
  // The domain is encoded because it becomes part of a URL; each replace fills only the first
  // occurrence of its placeholder.
  return FAVICON_SERVICE.replace('{domain}', encodeURIComponent(domain)).replace('{size}', String(size))
}
/**
 * The size matters only for a domain missing from the landing table, and then only if a favicon
 * service is set.
 */
export const partnerLogo = (domain: string, size: number) => LANDING_LOGOS[domain] ?? siteIcon(domain, size)

/**
 * Makes table rows out of slugs: named('svg', ['tilda']) gives { tilda: 'tilda.svg' }. Files whose
 * name differs from the slug need a row of their own.
 */
const named = (extension: string, slugs: string[]) =>
  Object.fromEntries(slugs.map((slug) => [slug, `${slug}.${extension}`]))

/** By slug; by domain for services that are only announced. */
export const INTEGRATION_ICON_FILES: Table = {
  ...named('png', [
    'prom',
    'rozetka',
    'epicentr',
    'kasta',
    'olx',
    'woocommerce',
    'meest',
    'rozetka-delivery',
    'checkbox',
    'monobank',
    'novapay',
    'liqpay',
    'telegram',
    'instagram',
    'viber',
    'turbosms',
    'binotel',
    'ukrposhta',
    'vchasno-kasa',
    'vchasno-edo',
  ]),
  ...named('svg', ['opencart', 'magento', 'tilda', 'horoshop', 'api', 'sms-fly']),
  'nova-poshta': 'novaposhta.png',
  'viber-telefoniya': 'viber-echat.png',
  'viber-nomer': 'viber-echat.png',
  whatsapp: 'whatsapp-echat.svg',
  tiktok: 'tiktok-echat.svg',
  'stream-telecom': 'streamtele.png',
  'claude-chatgpt': 'claude.png',
  'allo.ua': 'allo.png',
  'ria.com': 'ria.svg',
  'privatbank.ua': 'privatbank.png',
  'wayforpay.com': 'wayforpay.png',
  'ringostat.com': 'ringostat.png',
}

/**
 * The slug is tried before d, so an announced entry with d 'allo.ua' and no slug still gets
 * /brands/app/allo.png.
 */
export function intIcon({ slug = '', d }: Pick<IntegrationEntry, 'slug' | 'd'>): string {
  const file = INTEGRATION_ICON_FILES[slug] ?? INTEGRATION_ICON_FILES[d]
  return file ? `/brands/app/${file}` : siteIcon(d, 128)
}
