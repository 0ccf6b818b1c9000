import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { BankBalanceRecord, BankIncomingRecord, BankProvider } from '../incomings'
import { BANKS } from '../incomings'

const UNSEEN = '/api/mono/pending-count'
const WHILE_PENDING = 3_500

/** Banks take their time: the balances are asked for again until all are there. */
export function useBalances(isPolled = false) {
  return useRead<{ items?: BankBalanceRecord[] }>('/api/mono/balances', {
    refreshInterval: (latest) => (isPolled && latest?.items?.some(({ pending }) => pending) ? WHILE_PENDING : 0),
  })
}
export const useUnseen = (): Record<string, number> =>
  useRead<{ by_shop?: Record<string, number> }>(UNSEEN).data?.by_shop ?? {}

interface Statement {
  incoming?: BankIncomingRecord[]
}
const statementOf = (shopId: number, provider: BankProvider) =>
  `/api/shops/${shopId}/${provider}/incoming?days=${BANKS[provider].days}`

/** The banks limit how often they may be asked: nothing but opening and crediting does it. */
export const useIncomings = (shopId: number, provider: BankProvider) =>
  useRead<Statement>(statementOf(shopId, provider), {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
  })

/** Whether it worked makes no difference to anybody. */
export const markIncomingsSeen = () =>
  sendJson('POST', '/api/mono/mark-viewed').then(
    () => refreshKeys(UNSEEN),
    () => {},
  )

export async function markIncomingPaid(
  shopId: number,
  source: BankProvider,
  { id, amount_uah, match }: BankIncomingRecord,
) {
  await sendJson('POST', `/api/orders/${encodeURIComponent(String(match?.order_id))}/mark-paid`, {
    source,
    marketplace: match?.marketplace,
    txn_id: id,
    amount: amount_uah,
  })
  // The bank may refuse a new statement for a minute: until then the known one must not offer this payment again.
  await setRead<Statement>(
    statementOf(shopId, source),
    (known) =>
      known && {
        incoming: known.incoming?.map((one) =>
          one.id === id && one.match ? { ...one, match: { ...one.match, status: 'credited' } } : one,
        ),
      },
  )
  void refreshKeys('/api/orders', statementOf(shopId, source))
}
