import type { InstagramStatus } from '@/conversations/instagram'
import { mayUseShop } from '@/core/access'
import { escapeHtml } from '@/core/format'
import type { AccountFacts } from '../core/accounts'
import { redirect } from '../core/answers'
import { dropOneTimeCodes, newOneTimeCode, ownerOfCode } from '../core/codes'
import { field } from '../core/fields'
import { type RouteCall, route } from '../core/route'
import { servicePage } from '../core/servicePage'
import { askedShop, type ShopFacts } from '../shops/shopFacts'
import { forgetThreads } from './chatFacts'

const MINUTES = 15

/** A party's own page asks the seller for consent, and leads back; here a page of this service stands in its place. */
interface Consent {
  name: string
  /** Its pages lie under this address. */
  path: string
  use: 'olx-consent' | 'instagram-consent' | 'telegram-consent'
  asks: string
  grant: (shop: ShopFacts, user: Readonly<AccountFacts>) => Partial<ShopFacts>
  allowed: () => unknown
  /** Where "Не зараз" leads. */
  denied: string
}

const OLX: Consent = {
  name: 'OLX',
  path: '/api/olx/oauth',
  use: 'olx-consent',
  asks: 'Kordyx бачитиме повідомлення покупців з ваших оголошень і зможе на них відповідати.',
  grant: () => ({ has_olx: true }),
  allowed: () => redirect('/'),
  denied: '/',
}
const INSTAGRAM: Consent = {
  name: 'Instagram',
  path: '/api/instagram/oauth',
  use: 'instagram-consent',
  asks: 'Kordyx бачитиме повідомлення в Direct і коментарі під вашими дописами та зможе на них відповідати.',
  grant: (shop, user) => ({
    has_ig: true,
    ig_status: 'connected',
    ig_comments_ok: true,
    ig_username: shop.ig_username ?? `${user.email.split('@')[0]}.shop${shop.id}`,
  }),
  allowed: () => redirect('/?ig=connected#chats'),
  denied: '/?ig=error&reason=no_code',
}
const TELEGRAM: Consent = {
  name: 'Telegram',
  path: '/api/tg-business',
  use: 'telegram-consent',
  asks: 'Бот Kordyx бачитиме ваші особисті переписки з покупцями й зможе відповідати від вашого імені.',
  grant: (shop, user) => ({
    telegram_business: { enabled: true, via: 'service', name: user.full_name ?? shop.name, can_reply: true },
  }),
  allowed: () => servicePage('Telegram підключено', '<p>Цю вкладку можна закрити: статус у Kordyx оновиться сам.</p>'),
  denied: '/',
}

function consentAddress({ common, user, now, origin }: RouteCall, { path, use }: Consent, shop: ShopFacts) {
  const code = newOneTimeCode(common, use, user.id, now, MINUTES)
  return { url: `${origin}${path}/consent?${new URLSearchParams({ code, shop: String(shop.id) })}` }
}

const TICKET = { code: field.text().default(''), shop: field.text(20).default('') }
const OF_SHOP = { right: 'settings', query: { shop_id: field.maybe(field.id()) } } as const

const pagesOf = ({ name, path, use, asks, grant, allowed, denied }: Consent) => [
  route(`GET ${path}/consent`, { right: 'public', query: TICKET }, ({ query: { code, shop } }) =>
    servicePage(
      `Дозволити Kordyx доступ до ${name}?`,
      `<p class="quiet">Ця сторінка стоїть на місці сторінки ${name}.</p><p>${asks}</p>
<form method="post" action="${path}/allow"><input type="hidden" name="code" value="${escapeHtml(code)}"><input type="hidden" name="shop" value="${escapeHtml(shop)}"><button>Дозволити</button></form>
<p><a href="${escapeHtml(denied)}">Не зараз</a></p>`,
    ),
  ),
  route(`POST ${path}/allow`, { right: 'public', body: TICKET }, ({ common, body, now, storeOf }) => {
    const user = ownerOfCode(common, use, body.code, now)
    const store = user && storeOf(user.owner)
    const shop = store?.shop.get(Number(body.shop))
    if (!user || !store || !shop || !mayUseShop(user, shop.id))
      return servicePage('Запит застарів', '<p><a href="/">Поверніться в Kordyx</a> і почніть ще раз.</p>')
    dropOneTimeCodes(common, use, user.id, now)
    store.shop.put({ ...shop, ...grant(shop, user) })
    return allowed()
  }),
]

export default [
  ...[OLX, INSTAGRAM, TELEGRAM].flatMap(pagesOf),
  ...[OLX, INSTAGRAM].map((consent) =>
    route(`GET ${consent.path}/start`, OF_SHOP, (call) =>
      consentAddress(call, consent, askedShop(call, call.query.shop_id)),
    ),
  ),
  route('POST /api/shops/:id/tg-business/link', { right: 'settings' }, (call) => {
    const shop = askedShop(call)
    if (!shop.telegram_business?.enabled) call.store.shop.put({ ...shop, telegram_business: { pending: true } })
    return consentAddress(call, TELEGRAM, shop)
  }),

  route('DELETE /api/shops/:id/olx', { right: 'settings' }, (call) => {
    call.store.shop.put({ ...askedShop(call), has_olx: false })
  }),
  route('DELETE /api/instagram', OF_SHOP, (call) => {
    const { store } = call
    const shop = askedShop(call, call.query.shop_id)
    const isOfShop = ({ shop_id }: { shop_id: number }) => shop_id === shop.id
    // What Instagram has given goes with the consent: the page on data deletion promises it.
    forgetThreads(store, store.chatThread.where('marketplace', 'instagram').filter(isOfShop))
    for (const { id } of store.igComment.all().filter(isOfShop)) store.igComment.remove(id)
    store.shop.put({ ...shop, has_ig: false, ig_status: null, ig_username: null, ig_comments_ok: false })
  }),
  route('DELETE /api/shops/:id/tg-business', { right: 'settings' }, (call) => {
    call.store.shop.put({ ...askedShop(call), telegram_business: null })
  }),
  route(
    'GET /api/instagram/status',
    { right: 'member' },
    ({ store, isShopShown }): InstagramStatus => ({
      shops: store.shop
        .all()
        .filter(({ id, has_ig }) => has_ig && isShopShown(id))
        .map(({ id, name, ig_username, ig_status }) => ({ id, name, ig_username, status: ig_status })),
    }),
  ),
]
