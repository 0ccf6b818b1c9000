import { entryOf } from '@/core/collections'
import type { ChannelKey, MarketKey } from '@/core/vocab/channels'
import { paymentKind } from '@/core/vocab/payments'
import type { OrderFacts } from '../orders/orderFacts'
import type { Random } from './people'

/** Where demo orders come from; a heavier channel brings more of them. */
export interface Channel {
  marketplace: ChannelKey
  shop: number
  weight: number
}
export const CHANNELS: Record<'owner' | 'small', Channel[]> = {
  owner: [
    { marketplace: 'prom', shop: 1, weight: 26 },
    { marketplace: 'prom', shop: 2, weight: 14 },
    { marketplace: 'prom', shop: 3, weight: 8 },
    { marketplace: 'rozetka', shop: 1, weight: 24 },
    { marketplace: 'epicentr', shop: 1, weight: 7 },
    { marketplace: 'kasta', shop: 1, weight: 3 },
    { marketplace: 'kasta', shop: 2, weight: 3 },
    { marketplace: 'woocommerce', shop: 1, weight: 4 },
    { marketplace: 'horoshop', shop: 1, weight: 3 },
    { marketplace: 'magento', shop: 1, weight: 2 },
    { marketplace: 'manual', shop: 1, weight: 6 },
  ],
  small: [
    { marketplace: 'prom', shop: 1, weight: 60 },
    { marketplace: 'rozetka', shop: 1, weight: 40 },
  ],
}

export type Codes = Record<'new' | 'accepted' | 'shipped' | 'arrived' | 'done' | 'canceled', (string | number)[]>
const SITE: Codes = {
  new: ['pending'],
  accepted: ['processing'],
  shipped: [],
  arrived: [],
  done: ['completed'],
  canceled: ['cancelled', 'canceled'],
}
const CODES: Record<MarketKey | 'manual', Codes> = {
  prom: {
    new: ['pending'],
    accepted: ['received', 'received', 'received', 'paid'],
    shipped: [],
    arrived: [],
    done: ['delivered'],
    canceled: ['canceled'],
  },
  rozetka: {
    new: [1],
    accepted: [26, 2, 3, '61'],
    shipped: [4, 82],
    arrived: [5, '80'],
    done: [6],
    canceled: [45, 40, 18, '42', 50, 41, 28, 49],
  },
  epicentr: {
    new: ['new'],
    accepted: ['confirmed', 'confirmed_by_merchant'],
    shipped: ['sent'],
    arrived: ['delivered'],
    done: ['completed', 'closed'],
    canceled: ['canceled', 'canceled_by_merchant', 'closed_merchant_rejection'],
  },
  kasta: {
    new: ['Created', 'PaymentReceived'],
    accepted: ['ConfirmedBySupplier', 'Packed', 'AnnouncedForDelivery'],
    shipped: ['SentToDelivery'],
    arrived: ['AtLocation'],
    done: ['Delivered'],
    canceled: ['Cancelled'],
  },
  manual: {
    new: ['pending'],
    accepted: ['received'],
    shipped: [],
    arrived: [],
    done: ['delivered'],
    canceled: ['canceled'],
  },
}
/** Sites of the seller's own all speak alike. */
export const codesOf = (marketplace: string): Codes => entryOf(CODES, marketplace) ?? SITE

export const PAYMENTS: Record<ChannelKey, string[]> = {
  prom: [
    'Пром-оплата',
    'Пром-оплата',
    'Оплата при отриманні',
    'Оплата при отриманні',
    'Оплата на рахунок',
    'Частинами',
  ],
  rozetka: ['Оплата при отриманні', 'Оплата при отриманні', 'RozetkaPay', 'Google Pay', 'Оплата частинами'],
  epicentr: ['pay_on_delivery', 'monobank', 'invoice', 'installment_abank'],
  kasta: ['cashondelivery', 'Оплата онлайн'],
  woocommerce: ['cod', 'liqpay', 'wayforpay', 'bacs'],
  magento: ['phoenix_cashondelivery', 'banktransfer', 'checkmo'],
  horoshop: ['Накладений платіж', 'wayforpay_payment'],
  manual: ['Накладений платіж', 'Переказ на рахунок', 'Накладений платіж'],
}

/** Most buyers pay a marketplace at once; what is sent to the seller's account comes later. */
export function firstPayment(random: Random, payment: string): OrderFacts['payment_status'] {
  const kind = paymentKind(payment)
  if (kind === 'online' && random() < 0.82) return 'paid'
  return kind === 'online' || kind === 'invoice' ? 'unpaid' : ''
}
