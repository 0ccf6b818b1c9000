import { at } from '@/core/api/contract'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { toHundredths } from '@/core/format'
import { untilPapersMade } from '@/orders/paidRequest'
import type { BankIncomingRecord, BankProvider } from '../incomings'
import { BANKS } from '../incomings'
import '../shopsContract'

const UNSEEN = '/api/mono/pending-count'
const WHILE_PENDING = 3_500

/** Banks take their time: the balances are asked for again until all are there. */
export function useBalances(isPolled = false) {
  return useRead('/api/mono/balances', {
    refreshInterval: (latest) => (isPolled && latest?.items.some(({ pending }) => pending) ? WHILE_PENDING : 0),
  })
}
export const useUnseen = (): Record<string, number> => useRead(UNSEEN).data?.by_shop ?? {}

const statementOf = (id: number, provider: BankProvider) =>
  at(`/api/shops/:id/${provider}/incoming`, { id, days: BANKS[provider].days })

/** The banks limit how often they may be asked: nothing but opening and crediting does it. */
export const useIncomings = (shopId: number, provider: BankProvider) =>
  useRead(statementOf(shopId, provider), {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
  })

/** Whether it worked makes no difference to anybody. */
export const markIncomingsSeen = () =>
  sendJson('POST', '/api/mono/mark-viewed').then(
    () => refreshKeys(UNSEEN),
    () => {},
  )

/** A part that this window has split off a payment, until the bank tells of it itself. */
type Line = BankIncomingRecord & { part_of?: BankIncomingRecord['id'] }

export async function markIncomingPaid(
  shopId: number,
  source: BankProvider,
  { id, part_of = id, amount_uah, match }: Line,
  is_rest?: true,
) {
  await untilPapersMade()
  await sendJson('POST', at('/api/orders/:id/mark-paid', { id: String(match?.order_id) }), {
    source,
    marketplace: match?.marketplace,
    txn_id: part_of,
    amount: amount_uah,
    is_rest,
  })
  const owed = (match?.expected ?? amount_uah) - (is_rest ? (match?.noted ?? 0) : 0)
  const more = toHundredths(amount_uah - owed)
  const surplus = more >= 1 ? more : undefined
  // The bank may refuse a new statement for a minute: until then the known one must not offer this payment again, and has
  // to tell what was too much.
  const credited = match && { ...match, status: 'credited', surplus, doubt: undefined }
  /** Another payment for the same order. */
  const withLess = (line: Line): Line => {
    const { match: other } = line
    const isOfOrder = other?.order_id === match?.order_id && other?.marketplace === match?.marketplace
    const needed = other?.expected ?? other?.price
    if (other?.status !== 'amount_mismatch' || !isOfOrder || !needed) return line
    return { ...line, match: { ...other, expected: Math.max(0, toHundredths(needed - amount_uah)) } }
  }
  const withCredited = (one: Line): Line[] => {
    if (one.id !== id) return [withLess(one)]
    const left = toHundredths(one.amount_uah - amount_uah)
    const own = { ...one, amount_uah: left, match: one.match && { ...one.match, surplus: undefined } }
    const part = { ...one, amount_uah, match: credited }
    return left > 0 ? [own, { ...part, id: `${id}-${amount_uah}`, part_of }] : [part]
  }
  await setRead(statementOf(shopId, source), (known) => known && { incoming: known.incoming.flatMap(withCredited) })
  void refreshKeys('/api/orders', statementOf(shopId, source))
}
