/*
 * Shows the connected bank accounts and their balances in a bottom sheet. The list comes from
 * `useBalances`, and every record is spread into `Balance`, which decides between a loading text,
 * an error and a sum.
 */
import { shortFop } from '@/core/shopNames'
import type { BankBalanceRecord } from '@/shops/incomings'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { BottomSheet } from '../BottomSheet'
import { StateNote, Waiting } from '../controls'
import { mobileFormatMoney } from '../format'
import { useBalances } from './moneyData'
import './money.css'

export function BankBalancesSheet({ onClose }: { onClose: () => void }) {
  const { data, error, mutate } = useBalances()
  // Undefined means no answer yet and shows the waiting state. An answer without `items` becomes
  // an empty list, so it shows the note about unconnected banks instead.
  const accounts = data && (data.items ?? [])
  return (
    <BottomSheet title="Рахунки" onClose={onClose}>
      {!accounts && <Waiting error={error} onRetry={mutate} />}
      {accounts?.length === 0 && <StateNote>Mono/NovaPay не підключені</StateNote>}
      <div className="ph-stack">
        {accounts?.map((account) => (
          <div key={`${account.provider}|${account.shop_id}`} className="ph-row">
            <BrandLogo brand={account.provider === 'mono' ? 'monobank' : 'novapay'} size={40} radius={11} />
            <span className="ph-grow ph-lines">
              <b className="ph-cut">{shortFop(account.shop_name)}</b>
              <small className="ph-bank-name">{account.provider === 'mono' ? 'Monobank' : 'NovaPay'}</small>
            </span>
            <Balance {...account} />
          </div>
        ))}
      </div>
    </BottomSheet>
  )
}

function Balance({ pending, error, balance }: BankBalanceRecord) {
  // The order matters: a pending account shows as loading even if it carries an error, and an
  // error hides the balance.
  if (pending) return <span className="ph-caption">завантаження…</span>
  if (error) return <span className="ph-error ph-bank-error">{error}</span>
  // Only null becomes a dash; a balance of 0 is formatted as a real sum.
  return <b className="ph-bank-sum">{balance === null ? '—' : mobileFormatMoney(balance)}</b>
}
