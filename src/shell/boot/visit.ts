import { storedUser } from '@/core/session'
import { readSession, readText, writeSession, writeText } from '@/core/storage'
import { identifyUser } from '../analytics'
import { reportLanding } from './startData'

const DAYS_90 = 90 * 24 * 3600
function writeCookie(name: string, value: string, more = '') {
  // biome-ignore lint/suspicious/noDocumentCookie: the server reads it, and the cookie store is not in every browser
  document.cookie = `${name}=${value}; path=/; max-age=${DAYS_90}; SameSite=Lax${more}`
}

/** Where the visit came from: the first referrer, or the first from outside when that was none. */
function keepReferrer() {
  const { referrer } = document
  if (!readSession('kx_src_captured')) {
    writeSession('kx_referrer', referrer)
    writeSession('kx_src_captured', '1')
  } else if (!readSession('kx_referrer') && referrer && !referrer.includes(location.hostname))
    writeSession('kx_referrer', referrer)
}

/** The last campaign counts, for 90 days; the server hears of each one once per visit. */
function keepCampaign(query: URLSearchParams) {
  const source = query.get('utm_source') || (query.has('gclid') ? 'google' : '')
  if (!source) return
  const content = query.get('utm_content') || null
  const campaign = query.get('utm_campaign') || null
  const fields = new URLSearchParams({
    s: source,
    c: campaign ?? '',
    n: content ?? '',
    t: query.get('utm_term') ?? '',
    f: (query.get('fbclid') ?? '').slice(0, 255),
  })
  writeCookie('kx_attr', encodeURIComponent(fields.toString()), '; Secure')
  const landed = `kx_land_${content ?? source}` as const
  if (readSession(landed)) return
  writeSession(landed, '1')
  reportLanding({ utm_source: source, utm_campaign: campaign, utm_content: content })
}

/** The first referral code of this browser stays. */
function keepReferralCode(query: URLSearchParams) {
  const code = query.get('ref') ?? ''
  if (!/^[a-z0-9]{4,16}$/i.test(code) || readText('kx_ref')) return
  writeText('kx_ref', code.toUpperCase())
  writeCookie('kx_ref', code.toUpperCase())
}

export function recordVisit() {
  const query = new URLSearchParams(location.search)
  const steps = [
    keepReferrer,
    () => keepCampaign(query),
    () => keepReferralCode(query),
    () => identifyUser(storedUser()),
  ]
  for (const step of steps)
    try {
      step()
    } catch {}
}
