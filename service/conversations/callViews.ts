import type { CallRecord, LiveCallRecord } from '@/conversations/call'
import { fullName } from '@/core/format'
import { commonBeside, type Store } from '../core/facts'
import { customerByPhone } from '../crm/customerFacts'
import { buyerFigures, ordersOfBuyer } from '../orders/orderIndex'
import { isWorthAnalysing, ordersOfPhone } from './callAi'
import { type CallFacts, isMissed, talkSeconds } from './callFacts'

const AI_PRICE = 1

/** "+380 67 123 45 67". */
export const spacedPhone = (phone: string) => phone.replace(/^(\+380)(\d\d)(\d{3})(\d\d)(\d\d)$/, '$1 $2 $3 $4 $5')

function customerOfCall(store: Store, { phone }: CallFacts): CallRecord['customer'] {
  const buyer = customerByPhone(store, phone)
  if (!buyer) return null
  const { orders, spent } = buyerFigures(ordersOfBuyer(store, buyer.id))
  const name = fullName(buyer.first_name, buyer.last_name)
  return { id: buyer.id, name, total_orders: orders, total_spent_uah: spent }
}

export function managerName(store: Store, { user }: CallFacts): string | null {
  const person = user === null ? undefined : commonBeside(store).account.get(user)
  return person ? person.full_name || person.email : null
}

export function callRecord(store: Store, call: CallFacts): CallRecord {
  const { id, direction, started_at, internal_number, pbx_number, shop_id, provider, ai } = call
  const billsec = talkSeconds(call)
  const manager = managerName(store, call)
  return {
    id,
    general_call_id: `${provider}-${id}`,
    direction,
    disposition: call.answered_at ? 'ANSWER' : 'NOANSWER',
    billsec,
    missed: isMissed(call),
    started_at,
    phone: spacedPhone(call.phone),
    phone_normalized: call.phone.slice(1),
    customer: customerOfCall(store, call),
    manager,
    internal_number,
    employee: manager,
    pbx_number,
    shop_id,
    provider,
    ai,
    ai_price: isWorthAnalysing(billsec) ? AI_PRICE : 0,
  }
}

export const liveCallRecord = (store: Store, call: CallFacts, isShown: (shop: number) => boolean): LiveCallRecord => ({
  ...callRecord(store, call),
  status: call.answered_at ? 'answered' : 'ringing',
  orders: ordersOfPhone(store, call.phone)
    .filter(({ shop_id }) => isShown(shop_id))
    .slice(0, 5)
    .map(({ order_id, marketplace, date_created, amount_total }) => ({
      id: order_id,
      marketplace,
      date: date_created,
      price: amount_total,
    })),
})
