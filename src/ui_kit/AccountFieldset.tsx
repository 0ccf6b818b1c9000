import type { ReactNode } from 'react'
import { canDo, NO_SETTINGS_TEXT } from '@/core/rights'
import './AccountFieldset.css'

/** Controls of what belongs to the whole account: a member without the right sees how they stand, and can't change them. */
export function AccountFieldset({ isBusy, children }: { isBusy?: boolean; children: ReactNode }) {
  const mayChange = canDo('settings')
  return (
    <fieldset className="kx-account-set" disabled={isBusy || !mayChange}>
      {!mayChange && <p className="kx-hint">{NO_SETTINGS_TEXT}</p>}
      {children}
    </fieldset>
  )
}
