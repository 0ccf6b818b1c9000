/*
 * Carries out the wizard's last step: checks the draft, creates or saves the shop, connects it,
 * and returns where to go next. Each path ends in one of three results: a first sync to follow,
 * the catalogue page, or an outside address to leave for. Failed requests pass through orSay, so
 * the caller gets an Error whose message can be shown as it is.
 */
import { detailText, errorText, isOffline } from '@/core/api/failures'
import type { FirstSyncInfo } from '@/core/events'
import { safeHref } from '@/core/safeLink'
import type { NewShop } from '../newShop'
import type { ShopFields } from '../shopsContract'
import { connectMagento, connectWooCommerce } from '../shopsData'
import { checkPromToken, olxConsentPage } from './startData'
import { firstSyncOf, hostOf, isSite, mistakeIn, type Path, tokenMarketOf, type WizardDraft } from './wizard'

const OFFLINE = 'Немає звʼязку — спробуйте ще раз'
const NOT_CREATED = 'Не вдалося створити — спробуйте ще раз'
const NOT_SAVED = 'Не вдалося зберегти — спробуйте ще раз'

/** Where the seller goes on once it has worked. */
type NextStep = { text?: string; firstSync: FirstSyncInfo } | { page: 'catalog' } | { leaveTo: string }

/** Makes the shop and connects it, the way that was chosen. What it throws is the text to show. */
export async function connectShop(path: Path, draft: WizardDraft, shop: NewShop): Promise<NextStep> {
  // Runs before any request, so a draft with a mistake neither creates nor changes a shop.
  const mistake = mistakeIn(path, draft)
  if (mistake) throw new Error(mistake)
  const name = draft.name.trim()
  // A blank name is left out, not sent as an empty one; the fallback name goes to save separately.
  const typed: ShopFields = name ? { name } : {}

  if (path === 'none') {
    await orSay(shop.save(typed, { name: 'Мій магазин' }), NOT_CREATED)
    return { page: 'catalog' }
  }
  if (path === 'olx') {
    // The shop has to exist first, because the consent page is asked for by its id.
    const id = await idOf(shop, name || 'Мій магазин на OLX')
    const { url } = await orSay(olxConsentPage(id), NO_OLX)
    // The browser is about to be sent to an address from the server, so one that safeHref gives
    // nothing for ends in the same error as a failed request.
    const leaveTo = safeHref(url)
    if (!leaveTo) throw new Error(NO_OLX)
    return { leaveTo }
  }
  if (isSite(path)) {
    // The name typed wins, then the site's host, then a fixed one.
    const id = await idOf(shop, name || hostOf(draft.address) || 'Мій сайт')
    await orSay(connectSite(path, id, draft), 'Не вдалося підключити — перевірте адресу і ключі')
    return { firstSync: firstSyncOf(path) }
  }

  const market = tokenMarketOf(path)
  if (!market) throw new Error(NOT_SAVED)
  const token = draft.token.trim()
  if (path === 'prom') {
    // The token is tried before the save, so a refused one is not stored. A refusal arrives as a
    // normal answer with ok false, which orSay does not catch; hence the separate test.
    const check = await orSay(checkPromToken(token), OFFLINE)
    if (!check.ok) throw new Error(check.message || detailText(check) || OFFLINE)
  }
  // The market names the field its token is stored in, so the key is computed.
  const fields: ShopFields = { ...typed, [market.token]: token }
  const login = draft.login.trim()
  // The login is optional, and without it the password is not sent either. The password goes as
  // typed, while login and token are trimmed.
  if (path === 'rozetka' && login) Object.assign(fields, { rozetka_login: login, rozetka_password: draft.password })
  await orSay(shop.save(fields, { name: market.shopName }), NOT_SAVED)
  return { text: market.connected, firstSync: firstSyncOf(path) }
}
/**
 * Standing below connectShop does no harm: it is read only when that function runs, after the
 * module has loaded.
 */
const NO_OLX = 'Не вдалося відкрити OLX — спробуйте ще раз'

/** The name is only for a shop that is not there yet. */
async function idOf(shop: NewShop, name: string): Promise<number> {
  // No fields are changed here, even for a typed name. The save can resolve without a shop, and
  // then there is no id to go on with.
  const made = await orSay(shop.save({}, { name }), NOT_CREATED)
  if (!made) throw new Error(NOT_CREATED)
  return made.id
}

/**
 * Only these two engines are called from here; for any other path it resolves without a request,
 * and the caller goes on as after a success.
 */
async function connectSite(path: Path, id: number, { address, firstKey, secondKey }: WizardDraft) {
  const [url, key, secret] = [address.trim(), firstKey.trim(), secondKey.trim()]
  if (path === 'woo') await connectWooCommerce(id, { store_url: url, consumer_key: key, consumer_secret: secret })
  if (path === 'magento') await connectMagento(id, { url, api_user: key, api_key: secret })
}

/** The server's own words, else ours. */
async function orSay<T>(work: Promise<T>, otherwise: string): Promise<T> {
  // The await is needed inside the try: returning the bare promise would let its rejection slip
  // past the catch. Being offline comes first, whatever text the caller passed.
  try {
    return await work
  } catch (problem) {
    throw new Error(isOffline(problem) ? OFFLINE : errorText(problem, otherwise))
  }
}
