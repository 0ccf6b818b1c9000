import { Landmark } from 'lucide-react'
import { useState } from 'react'
import { useKordyxEvent } from '@/core/events'
import { formatUah } from '@/core/format'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import BankIncomingDialog from './BankIncomingDialog'
import { BankWaiting, BankWindow, Sum } from './bank/BankWindow'
import { useBalances, useUnseen } from './bank/bankData'
import {
  accountsByShop,
  type BankBalanceRecord,
  type BankProvider,
  balanceProblem,
  bankName,
  isBank,
  totalBalance,
} from './incomings'

const LOGOS: Record<string, string> = { mono: 'monobank', novapay: 'novapay' }

/** All bank accounts, ФОП by ФОП, and the way to what has come in. */
export default function BankAccountsPopover({ onClose }: { onClose: () => void }) {
  const { data, error, mutate } = useBalances(true)
  const unseen = useUnseen()
  const [opened, setOpened] = useState<{ shopId: number; provider: BankProvider } | null>(null)
  // An order that was opened from the incomings must not lie beneath this window.
  useKordyxEvent('open-order', onClose)

  const items = data?.items ?? []
  const total = totalBalance(items)
  return (
    <BankWindow
      title="Рахунки"
      maxWidth={460}
      onClose={onClose}
      side={
        total !== undefined && (
          <p className="bank-total">
            <span className="lg-label">Загалом</span>
            <Sum value={total}>{formatUah(total, { digits: 'cents' })}</Sum>
          </p>
        )
      }
    >
      {() => (
        <div className="bank-list">
          {!data && <BankWaiting text="Завантаження балансів…" problem={error} onRetry={() => mutate()} />}
          {accountsByShop(items).map(({ id, accounts }) => (
            <section key={id} className="bank-shop" aria-label={accounts[0]?.shop_name}>
              <h3>{accounts[0]?.shop_name}</h3>
              {accounts.map((account) => (
                <Account
                  key={account.provider}
                  account={account}
                  unseen={account.provider === 'mono' ? (unseen[id] ?? 0) : 0}
                  onOpen={(provider) => setOpened({ shopId: id, provider })}
                />
              ))}
            </section>
          ))}
          {opened && <BankIncomingDialog {...opened} onClose={() => setOpened(null)} />}
        </div>
      )}
    </BankWindow>
  )
}

interface AccountProps {
  account: BankBalanceRecord
  unseen: number
  onOpen: (provider: BankProvider) => void
}
function Account({ account, unseen, onOpen }: AccountProps) {
  const { provider, balance, pending, error } = account
  const name = (
    <span className="bank-name">
      <BrandLogo brand={LOGOS[provider]} icon={Landmark} size={26} radius={8} />
      {bankName(provider)}
      {unseen > 0 && <b className="bank-unseen">{unseen}</b>}
    </span>
  )
  if (error)
    return (
      <p className="bank-account">
        {name}
        <span className="bank-problem" title={error}>
          {balanceProblem(error, provider)}
        </span>
      </p>
    )
  if (pending || balance === null)
    return (
      <p className="bank-account">
        {name}
        <span className="bank-pending">завантаження…</span>
      </p>
    )
  const sum = <Sum value={balance}>{formatUah(balance, { digits: 'cents' })}</Sum>
  if (!isBank(provider))
    return (
      <p className="bank-account">
        {name}
        {sum}
      </p>
    )
  return (
    <button type="button" className="bank-account" onClick={() => onOpen(provider)}>
      {name}
      <span className="bank-lead">надходження →</span>
      {sum}
    </button>
  )
}
