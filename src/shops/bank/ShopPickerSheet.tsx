import { formatUah } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { totalBalance } from '../incomings'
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
  const balances = new Map(accounts.map(({ shop_id, balance }) => [shop_id, balance]))
  const sorted = shops.toSorted((one, other) => (unseen[other.id] ?? 0) - (unseen[one.id] ?? 0))
  return <Picker {...props} shops={sorted} unseen={unseen} balances={balances} total={totalBalance(accounts)} />
}

interface PickerProps extends Omit<Props, 'monoBadges'> {
  unseen?: Record<string, number>
  balances?: ReadonlyMap<number, number | null>
  total?: number
}
function Picker({ title, shops, onPick, onClose, unseen = {}, balances, total }: PickerProps) {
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
            const balance = balances?.get(shop.id) ?? null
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
                {count > 0 && <b className="bank-new">+{count}</b>}
              </button>
            )
          })}
        </div>
      )}
    </BankWindow>
  )
}
