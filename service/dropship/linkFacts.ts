import { normKey } from '@/core/format'
import { plainIban } from '@/core/taxCodes'
import type { DropperLinkRecord } from '@/dropship/dropper'
import { isReplaying } from '../core/events'
import { commonBeside, type Store } from '../core/facts'
import { sendOut } from '../core/outbox'
import { publishCode } from '../core/publicCodes'
import { type PublicCall, type RouteCall, refuse } from '../core/route'
import { randomCode, type Sealed } from '../core/secrets'
import type { ShopFacts } from '../shops/shopFacts'
import { maySeeLink, shownOrders } from './shipper'

/** What the seller decides about a link. */
export type LinkSettings = Omit<DropperLinkRecord, 'id' | 'token' | 'url' | 'is_active' | 'orders_count'>

export interface DropperLinkFacts extends LinkSettings {
  id: number
  token: string
  is_active: boolean
  /** The dropper's own Nova Poshta, for the parcels that he sends. */
  sender: { key: Sealed; warehouse_ref: string } | null
  telegram_chat: string | null
}
declare module '../core/facts' {
  interface Facts {
    dropperLink: DropperLinkFacts
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    /** The token in a dropper's address leads to his link. */
    dropper: number
  }
}

export function addLink(store: Store, settings: LinkSettings): DropperLinkFacts {
  const id = store.dropperLink.nextId()
  const token = publishCode(store, 'dropper', id, randomCode(24))
  return store.dropperLink.put({ ...settings, id, token, is_active: true, sender: null, telegram_chat: null })
}

/** Droppers, and whoever gets a link to a saved receiver, pay where that ФОП is paid now. */
export function copiedPayeeFollows(store: Store, before: ShopFacts, { iban, legal_name, edrpou }: ShopFacts) {
  if (!before.iban || !iban || iban === before.iban) return
  const nameNow = (name: string) => (name === before.legal_name && legal_name) || name
  const codeNow = (code: string) => (code === before.edrpou && edrpou) || code
  for (const link of store.dropperLink.all())
    if (plainIban(link.pay_iban) === before.iban) {
      const payee = { pay_recipient: nameNow(link.pay_recipient), pay_code: codeNow(link.pay_code) }
      store.dropperLink.put({ ...link, ...payee, pay_iban: iban })
    }
  for (const saved of store.ibanTemplate.all())
    if (plainIban(saved.iban) === before.iban)
      store.ibanTemplate.put({ ...saved, iban, name: nameNow(saved.name), code: codeNow(saved.code) })
}

export const allLinks = (store: Store) => store.dropperLink.all().toSorted((one, other) => one.id - other.id)
export const shownLinks = (call: RouteCall) => allLinks(call.store).filter((link) => maySeeLink(call, link))

export function linkRecord(call: RouteCall, link: DropperLinkFacts): DropperLinkRecord {
  const { sender: _sender, telegram_chat: _chat, ...shown } = link
  return { ...shown, url: `/drop/${link.token}`, orders_count: shownOrders(call, link.id).length }
}

export function dropperPrice({ prices }: DropperLinkFacts, sku: string): number | null {
  const key = normKey(sku)
  return Object.hasOwn(prices, key) ? (prices[key] ?? null) : null
}

export function askedLink(call: RouteCall) {
  const link = call.store.dropperLink.get(Number(call.params.id))
  return link && maySeeLink(call, link) ? link : refuse(404, 'Посилання не знайдено')
}

/** The link behind a dropper's address. `isOwnSeller` says who may open it while it is switched off. */
export function openLink(
  { openCode, params }: Pick<PublicCall, 'openCode' | 'params'>,
  isOwnSeller?: (account: number) => boolean,
) {
  const missing = () => refuse(404, 'Такого посилання немає. Попросіть у постачальника нове')
  const { store, target, account } = openCode('dropper', params.token) ?? missing()
  const link = store.dropperLink.get(target) ?? missing()
  // Without a ФОП nobody ships any more, and the dropper would pay to the account of a deleted one.
  const isOpen = link.is_active && store.shop.all().length > 0
  if (!isOpen && !isOwnSeller?.(account)) refuse(403, 'Постачальник вимкнув це посилання')
  return { store, link, account }
}

/** In Telegram, where the dropper has connected it. */
export function tellDropper(store: Store, linkId: number, text: string, at: string) {
  const link = store.dropperLink.get(linkId)
  if (!link?.telegram_chat || isReplaying(store)) return
  const letter = { kind: 'telegram', to: link.telegram_chat, subject: `Дропер «${link.name}»`, text } as const
  sendOut(commonBeside(store), new Date(at), letter)
}
