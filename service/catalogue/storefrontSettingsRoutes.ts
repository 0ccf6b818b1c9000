import type { StorefrontPaymentSettings, StorefrontSettings } from '@/catalogue/storefront'
import { field } from '../core/fields'
import { findCode } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { meantShop } from '../shops/shopFacts'
import { changeStorefront, moveStorefront, storefrontOf, TEMPLATES } from './storefrontFacts'

function slugOf(typed: string): string {
  const slug = typed
    .toLowerCase()
    .replace(/[\s_.-]+/g, '-')
    .replace(/^-|-$/g, '')
  return /^[a-z0-9-]{3,40}$/.test(slug) ? slug : refuse(400, 'Адреса — від 3 до 40 латинських літер, цифр або дефісів')
}
const TEMPLATE = field.oneOf(
  TEMPLATES.map(({ key }) => key),
  'Такого шаблону немає',
)

export default [
  route('GET /api/manual/storefront', { right: 'catalog' }, (call): StorefrontSettings => {
    const { slug, template, hide_oos } = storefrontOf(call.store, meantShop(call).id)
    return { slug, template, hide_oos, templates: TEMPLATES }
  }),
  route('POST /api/manual/storefront', { right: 'catalog', body: { slug: field.text() } }, (call) => {
    const { id } = meantShop(call)
    const slug = slugOf(call.body.slug)
    const holder = findCode(call.common, 'storefront', slug)
    if (holder && storefrontOf(call.store, id).slug !== slug) refuse(409, 'Ця адреса вже зайнята — оберіть іншу')
    moveStorefront(call.store, id, slug)
    return { slug }
  }),
  route('DELETE /api/manual/storefront', { right: 'catalog' }, (call) =>
    moveStorefront(call.store, meantShop(call).id, null),
  ),
  route('POST /api/manual/storefront/template', { right: 'catalog', body: { template: TEMPLATE } }, (call) => {
    changeStorefront(call.store, meantShop(call).id, call.body)
  }),
  route('POST /api/manual/storefront/hide-oos', { right: 'catalog', body: { hide: field.flag() } }, (call) => {
    changeStorefront(call.store, meantShop(call).id, { hide_oos: call.body.hide })
  }),
  route('GET /api/manual/payments', { right: ['catalog', 'settings'] }, (call): StorefrontPaymentSettings => {
    const { id, acquire_provider, details, secrets } = meantShop(call)
    return {
      provider: storefrontOf(call.store, id).takes_no_cards ? null : acquire_provider,
      wfp_account: details.wfp_account ?? null,
      mono_set: Boolean(secrets.mono_acquire_token),
      wfp_set: Boolean(secrets.wfp_secret),
    }
  }),
]
