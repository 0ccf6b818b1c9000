/*
 * Holds the rules of the connection wizard as pure functions over a `WizardDraft`, with no state
 * and no requests. The draft's choice, marketplace and engine come down to one `Path` through
 * `pathOf`, and that path selects the token table, the site rules or neither. The `with…`
 * functions make the next draft and drop what belonged to the path left behind. Readiness is
 * graded: `isTokenReady` and `isSiteReady` mark steps as done, `isComplete` asks whether there is
 * enough to send, and `mistakeIn` gives the words for what is wrong.
 */
import type { FirstSyncInfo } from '@/core/events'
import { KEY_PREFIXES } from '@/core/outside'
import type { SellerKind } from '@/core/session'
import type { ShopCredentials } from '@/core/shop'
import type { MarketKey } from '@/core/vocab/channels'
import { foreignKeyText } from '../credentials'

/** Where the seller sells; a site and the smaller marketplaces ask once more. */
export type Choice = 'prom' | 'rozetka' | 'site' | 'none' | 'other'
export type OtherMarket = Exclude<MarketKey, 'prom' | 'rozetka'> | 'olx' | 'else'
export type SiteEngine = 'woo' | 'opencart' | 'magento'
/**
 * `site` and `other` are only questions on the way, so they are replaced by the engine or
 * marketplace that answers them.
 */
export type Path = Exclude<Choice, 'site' | 'other'> | OtherMarket | SiteEngine

export interface WizardDraft {
  choice: Choice
  /**
   * Counts only while `choice` is `other`, just as `engine` counts only for `site`; otherwise the
   * value is kept for later.
   */
  other: OtherMarket
  engine: SiteEngine
  name: string
  token: string
  login: string
  password: string
  isCabinetOpen: boolean
  address: string
  firstKey: string
  secondKey: string
}
/**
 * `other` and `engine` are set from the start, so `pathOf` has an answer as soon as either
 * question is reached: `kasta` or `woo`.
 */
export const EMPTY_DRAFT: WizardDraft = {
  choice: 'prom',
  other: 'kasta',
  engine: 'woo',
  name: '',
  token: '',
  login: '',
  password: '',
  isCabinetOpen: false,
  address: '',
  firstKey: '',
  secondKey: '',
}

/**
 * Choices and `isCabinetOpen` do not count as text. Nothing is trimmed, so a single space does.
 */
export const hasText = ({ name, token, login, password, address, firstKey, secondKey }: WizardDraft): boolean =>
  Boolean(name || token || login || password || address || firstKey || secondKey)

export function pathOf({ choice, other, engine }: WizardDraft): Path {
  if (choice === 'other') return other
  return choice === 'site' ? engine : choice
}

/** What belongs to the way that was left goes; what any way can use stays. The same choice once more leaves nothing. */
const onAnotherWay = (draft: WizardDraft, way: Partial<WizardDraft>, left: Partial<WizardDraft>): WizardDraft => {
  const next = { ...draft, ...way }
  // Paths are compared, not the field that was set: picking another `engine` while the choice is
  // `prom` leaves the path alone, and nothing is cleared.
  return pathOf(next) === pathOf(draft) ? next : { ...next, ...left, isCabinetOpen: false }
}
export const withChoice = (draft: WizardDraft, choice: Choice) => onAnotherWay(draft, { choice }, { token: '' })
export const withOther = (draft: WizardDraft, other: OtherMarket) => onAnotherWay(draft, { other }, { token: '' })
/**
 * The address stays, as it is the same site whichever engine runs it; the keys are the engine's
 * own.
 */
export const withEngine = (draft: WizardDraft, engine: SiteEngine) =>
  onAnotherWay(draft, { engine }, { firstKey: '', secondKey: '' })

/**
 * Asked before `BY_SELLER`, so `want` with a seller of kind `mp` gives `none`, not `prom`. An
 * answer that is not listed falls through to the seller.
 */
const BY_ANSWER: Record<string, Choice> = {
  prom: 'prom',
  both: 'prom',
  rozetka: 'rozetka',
  none: 'none',
  want: 'none',
  other: 'other',
}
const BY_SELLER: Record<SellerKind, Choice> = { own: 'none', no: 'none', mp: 'prom' }
/** The likely choice, by what the seller has told us before. */
export const likelyChoice = (answer?: string | null, seller?: SellerKind | null): Choice | undefined =>
  BY_ANSWER[answer ?? ''] ?? (seller ? BY_SELLER[seller] : undefined)

interface TokenMarket {
  label: string
  /** For "Підключити …". */
  accusative: string
  token: keyof ShopCredentials
  /** The shop's name when the seller gives none. */
  shopName: string
  placeholder: string
  /** A whole token, as far as its form tells. */
  form: RegExp
  /** Said of a token that cannot be one of this marketplace's. */
  wrongForm?: string
  connected: string
}
/**
 * For marketplaces whose orders are announced within a quarter of an hour; `label` goes into the
 * sentence unchanged.
 */
const inQuarterHour = (label: string) => `Підключено! Замовлення ${label} зʼявляться протягом 15 хвилин.`
const IN_A_MINUTE = 'Підключено! Завантажуємо ваші замовлення і товари — перші зʼявляться за хвилину-дві.'

/**
 * `satisfies` demands an entry for each `MarketKey`. Prefixes go into the `RegExp` unescaped, so a
 * character with a meaning in patterns would act as one. An entry without `wrongForm` has a form
 * that only decides whether the step is done, not whether the token may be sent.
 */
const TOKEN_MARKETS = {
  prom: {
    label: 'Prom',
    accusative: 'Prom',
    token: 'prom_api_token',
    shopName: 'Мій магазин на Prom',
    placeholder: 'Вставте токен Prom',
    form: /^.{20,}$/,
    connected: IN_A_MINUTE,
  },
  rozetka: {
    label: 'Розетка',
    accusative: 'Розетку',
    token: 'rozetka_api_token',
    shopName: 'Мій магазин на Розетці',
    placeholder: `${KEY_PREFIXES.rozetka}…`,
    form: new RegExp(`^${KEY_PREFIXES.rozetka}\\S{20,}$`),
    wrongForm: `Токен Розетки починається з ${KEY_PREFIXES.rozetka} — скопіюйте його повністю значком копіювання`,
    connected: IN_A_MINUTE,
  },
  kasta: {
    label: 'Kasta',
    accusative: 'Kasta',
    token: 'kasta_api_token',
    shopName: 'Мій магазин на Kasta',
    placeholder: 'Вставте токен Kasta',
    form: /^.{16,}$/,
    connected: inQuarterHour('Kasta'),
  },
  epicentr: {
    label: 'Епіцентр',
    accusative: 'Епіцентр',
    token: 'epicentr_api_token',
    shopName: 'Мій магазин на Епіцентрі',
    placeholder: `${KEY_PREFIXES.epicentr}…`,
    form: new RegExp(`^${KEY_PREFIXES.epicentr}\\S{8,}$`),
    wrongForm: `Ключ Епіцентру починається з ${KEY_PREFIXES.epicentr} — скопіюйте його повністю`,
    connected: inQuarterHour('Епіцентр'),
  },
} satisfies Record<MarketKey, TokenMarket>
type TokenPath = keyof typeof TOKEN_MARKETS
export const tokenMarketOf = (path: Path): TokenMarket | undefined =>
  path in TOKEN_MARKETS ? TOKEN_MARKETS[path as TokenPath] : undefined

export const ENGINES: Record<SiteEngine, { label: string; short: string; mkt: string }> = {
  woo: { label: 'WooCommerce', short: 'Woo', mkt: 'woocommerce' },
  opencart: { label: 'OpenCart', short: 'OpenCart', mkt: 'opencart' },
  magento: { label: 'Magento', short: 'Magento', mkt: 'magento' },
}
/**
 * Narrows the type as well, which is what lets `firstSyncOf` index `ENGINES` by the path.
 */
export const isSite = (path: Path): path is SiteEngine => path in ENGINES

/** What the screen of the first orders is told. */
export function firstSyncOf(path: Path): FirstSyncInfo {
  if (isSite(path)) return { mkt: ENGINES[path].mkt, label: ENGINES[path].label, module: path === 'opencart' }
  // The label is undefined for ways without a token, such as `olx` or `none`.
  return { mkt: path, label: tokenMarketOf(path)?.label, module: false }
}

/**
 * Surrounding spaces from pasting are ignored. Ways without a token give false.
 */
export const isTokenReady = (path: Path, token: string) => tokenMarketOf(path)?.form.test(token.trim()) ?? false
const hasKeys = ({ firstKey, secondKey }: WizardDraft) => Boolean(firstKey.trim() && secondKey.trim())
export const isSiteReady = (draft: WizardDraft) => draft.address.trim().length > 8 && hasKeys(draft)

/** Whether there is enough to press the button; what is wrong with it is said afterwards. */
export function isComplete(path: Path, draft: WizardDraft): boolean {
  if (path === 'woo' || path === 'magento') return isSiteReady(draft)
  // Ways that take no token, such as OpenCart and OLX, are complete from the start.
  return !tokenMarketOf(path) || draft.token.trim() !== ''
}

/** What is wrong with the fields, found before anything is sent. */
export function mistakeIn(path: Path, draft: WizardDraft): string | null {
  if (path === 'woo' || path === 'magento') {
    const isAddress = /^https?:\/\/\S+\.\S+/.test(draft.address.trim())
    return isAddress && hasKeys(draft) ? null : 'Заповніть адресу сайту (з https://) і обидва ключі'
  }
  const market = tokenMarketOf(path)
  if (!market) return null
  const token = draft.token.trim()
  if (!token) return 'Вставте токен'
  // Only Rozetka and Epicentr have `wrongForm`. A short Prom or Kasta token goes on to the check
  // for another marketplace's key.
  if (market.wrongForm && !market.form.test(token)) return market.wrongForm
  // Both or neither: a login of spaces with an empty password counts as neither. The password is
  // not trimmed, since spaces may belong to it.
  if (path === 'rozetka' && Boolean(draft.login.trim()) !== Boolean(draft.password))
    return 'Для ТТН потрібні і логін, і пароль — або залиште обидва поля порожніми'
  // A token that has passed a form with its own prefix needs no comparison with foreign ones.
  return market.wrongForm ? null : foreignKeyText(token)
}

/** "https://shop.com.ua/ua/" → "shop.com.ua" */
export const hostOf = (address: string) =>
  address
    .trim()
    .replace(/^https?:\/\//i, '')
    .replace(/\/.*$/, '')
