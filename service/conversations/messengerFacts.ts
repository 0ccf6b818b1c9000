import type { Store } from '../core/facts'

/** A shop's number or account at E-chat. It stays after a disconnect; its key, among the shop's secrets, does not. */
interface GatewayFacts {
  /** "<channel>:<shop>". */
  id: string
  shop_id: number
  /** The number in digits, or the account's id at TikTok. */
  address: string
  /** The secret part of the address for its events. */
  hook: string
  last_event_at: string | null
  /** What the operator has recorded of a Viber number; without it the number works. */
  state?: 'pending_activation' | 'suspended'
}

/** The sign-in of a seller's own Telegram account. */
interface TelegramLoginFacts {
  /** The shop. */
  id: number
  status: 'code_sent' | 'password_needed' | 'active'
  phone: string
  name: string | null
  code_hash: string | null
}

declare module '../core/facts' {
  interface Facts {
    gateway: GatewayFacts
    telegramLogin: TelegramLoginFacts
  }
}

export const gatewayId = (channel: string, shop: number) => `${channel}:${shop}`

export function noteGatewayEvent(store: Store, shop: number, channel: string, at: string) {
  const gateway = store.gateway.get(gatewayId(channel, shop))
  if (gateway && at > (gateway.last_event_at ?? '')) store.gateway.put({ ...gateway, last_event_at: at })
}
