import type { Store } from '../core/facts'
import { randomCode, type Sealed } from '../core/secrets'
import type { ShopFacts, ShopSecret } from '../shops/shopFacts'

/** Each provider with the key that connects it. */
export const PROVIDER_KEYS = {
  binotel: 'binotel_secret',
  echat: 'echat_voip_key',
  stream: 'stream_key',
} as const satisfies Record<string, ShopSecret>
export type Provider = keyof typeof PROVIDER_KEYS
const PROVIDERS = Object.keys(PROVIDER_KEYS) as Provider[]

/** How a shop's telephony at one provider is set up. It works while the shop has that provider's key. */
export interface PbxFacts {
  /** "<provider>:<shop>". */
  id: string
  shop_id: number
  provider: Provider
  /** The company's number, in digits. */
  number: string | null
  /** The secret part of the address for its events. */
  hook: string
  last_event_at: string | null
  /** Each person's extension, by their id. */
  user_ext: Record<string, string | null>
  missed_alerts: boolean
  auto_ai: boolean
}

/** A person's handset in the browser, at E-chat. */
interface SoftphoneFacts {
  /** The person. */
  id: number
  shop_id: number
  extension: string
  password: Sealed
}

declare module '../core/facts' {
  interface Facts {
    pbx: PbxFacts
    softphone: SoftphoneFacts
  }
}

export const pbxOf = (store: Store, shop_id: number, provider: Provider): PbxFacts =>
  store.pbx.get(`${provider}:${shop_id}`) ?? {
    id: `${provider}:${shop_id}`,
    shop_id,
    provider,
    number: null,
    hook: randomCode(),
    last_event_at: null,
    user_ext: {},
    missed_alerts: true,
    auto_ai: false,
  }

export const hasProvider = (shop: ShopFacts | undefined, provider: Provider) =>
  Boolean(shop?.secrets[PROVIDER_KEYS[provider]])

/** Every telephony that works, shop by shop. */
export const connectedPbxs = (store: Store): PbxFacts[] =>
  store.shop
    .all()
    .toSorted((one, other) => one.id - other.id)
    .flatMap((shop) => PROVIDERS.filter((one) => hasProvider(shop, one)).map((one) => pbxOf(store, shop.id, one)))
