import { formatUah } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { type BankBalanceRecord, balanceProblem, totalBalance } from '../incomings'
import { BankWindow, Sum } from './BankWindow'
import { useBalances, useUnseen } from './bankData'

interface Props {
  title: string
  shops: readonly ShopRecord[]
  onPick: (shop: ShopRecord) => void
  onClose: () => void
  /** Adds the balances and the unseen payments; the shops with most of them come first. */
  monoBadges?: boolean
}

export function ShopPickerSheet({ monoBadges = false, ...props }: Props) {
  return monoBadges ? <WithBadges {...props} /> : <Picker {...props} />
}

function WithBadges({ shops, ...props }: Omit<Props, 'monoBadges'>) {
  const unseen = useUnseen()
  const { items = [] } = useBalances().data ?? {}
  // Also while Monobank's is unknown, another bank's sum must not stand for it.
  const accounts = items.filter(
    ({ provider, shop_id }) => provider === 'mono' && shops.some(({ id }) => id === shop_id),
  )
  const ofShops = new Map(accounts.map((account) => [account.shop_id, account]))
  const sorted = shops.toSorted((one, other) => (unseen[other.id] ?? 0) - (unseen[one.id] ?? 0))
  return <Picker {...props} shops={sorted} unseen={unseen} accounts={ofShops} total={totalBalance(accounts)} />
}

interface PickerProps extends Omit<Props, 'monoBadges'> {
  unseen?: Record<string, number>
  accounts?: ReadonlyMap<number, BankBalanceRecord>
  total?: number
}
function Picker({ title, shops, onPick, onClose, unseen = {}, accounts, total }: PickerProps) {
  return (
    <BankWindow
      title={title}
      subtitle={total === undefined ? undefined : `Разом: ${formatUah(total)}`}
      maxWidth={380}
      onClose={onClose}
    >
      {() => (
        <div className="bank-list">
          {shops.map((shop) => {
            const { provider = '', balance = null, error } = accounts?.get(shop.id) ?? {}
            const count = unseen[shop.id] ?? 0
            return (
              <button
                key={shop.id}
                type="button"
                className="bank-account bank-pick"
                data-unseen={count > 0 || undefined}
                onClick={() => onPick(shop)}
              >
                <span className="bank-name">{shop.name || shop.legal_name || `ФОП #${shop.id}`}</span>
                {balance !== null && <Sum value={balance}>{formatUah(balance)}</Sum>}
                {/* What to do about it is said once the account is opened. */}
                {error && <span className="bank-problem">{balanceProblem(error, provider).split(' — ')[0]}</span>}
                {count > 0 && <b className="bank-new">+{count}</b>}
              </button>
            )
          })}
        </div>
      )}
    </BankWindow>
  )
}
