import { CHANNEL_KEYS, type ChannelKey } from '@/core/vocab/channels'
import { knownStatuses, orderPhase } from '@/core/vocab/orderPhases'
import type { StatusCode } from '@/core/vocab/orderStatuses'
import type { SharedStatus } from './records'

const LABELS: Record<SharedStatus, string> = {
  new: 'Нове, не підтверджене',
  processing: 'Підтверджене, пакується або чекає відправки',
  in_transit: 'Передане перевізнику',
  pickup_wait: 'У відділенні, чекає покупця',
  done: 'Виконане',
  canceled: 'Скасоване',
  returned: 'Повернене після отримання',
  unknown: 'Невідомий Kordyx статус',
}
const BY_PHASE = {
  new: 'new',
  working: 'processing',
  shipped: 'in_transit',
  arrived: 'pickup_wait',
  done: 'done',
  canceled: 'canceled',
} as const

/** Codes that came back after the buyer had them: elsewhere in Kordyx they count as cancelled. */
const RETURNED = new Set(['19', '71', '85', 'returned', 'Returned'])
const isSellersOwn = (code: string) => /^custom-/i.test(code)

/** The shared status of an order; `unknown` for a code that its marketplace has added lately. */
export function sharedStatus(order: { marketplace: string; status: StatusCode }): SharedStatus {
  const code = String(order.status ?? '')
  if (!knownStatuses(order.marketplace).includes(code)) return isSellersOwn(code) ? 'processing' : 'unknown'
  return RETURNED.has(code) ? 'returned' : BY_PHASE[orderPhase(order)]
}

/** The marketplace's own status: a number at Rozetka, also where it came as text. */
export const rawStatus = ({ marketplace, status }: { marketplace: string; status: string | number }) =>
  marketplace === 'rozetka' ? Number(status) : status

/** Every shared status with the marketplaces' own ones behind it. */
export function statusDictionary() {
  const codesOf = (marketplace: string, status: SharedStatus) =>
    knownStatuses(marketplace).filter((code) => sharedStatus({ marketplace, status: code }) === status)
  const rawBehind = (status: SharedStatus) =>
    CHANNEL_KEYS.flatMap((marketplace) => {
      // What is paid at the counter is done; an order made by hand still has to be sent.
      const atCounter = marketplace === 'manual' ? codesOf('pos', status) : []
      const codes = [...new Set([...codesOf(marketplace, status), ...atCounter])]
      return codes.length > 0 ? [[marketplace, codes.map((code) => rawStatus({ marketplace, status: code }))]] : []
    })
  return Object.entries(LABELS).map(([key, label]) => {
    const status = key as SharedStatus
    return { status, label, status_raw: Object.fromEntries(rawBehind(status)) }
  })
}

/** What an integrator may set, by marketplace; at all others nothing. */
export const SETTABLE: Partial<Record<ChannelKey, readonly string[]>> = {
  prom: ['pending', 'received', 'delivered', 'paid', 'canceled'],
  rozetka: ['2', '42', '28', '40', '17', '49'],
  epicentr: ['confirmed_by_merchant', 'sent', 'delivered', 'completed', 'canceled'],
  horoshop: ['hs_1', 'hs_2', 'hs_6', 'hs_3', 'hs_4'],
}

/** The reasons for cancelling at Prom, as Prom itself names them. */
export const CANCEL_REASONS = {
  out_of_stock: 'not_available',
  not_paid: 'another',
  duplicate: 'duplicate',
  buyer_request: 'buyers_request',
  cant_reach_customer: 'invalid_phone_number',
  other: 'another',
} as const
