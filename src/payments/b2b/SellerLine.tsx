import { dotted } from '@/core/format'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SettingsLink } from '@/ui_kit/SettingsLink'
import type { B2bSeller } from '../invoice'

interface Props {
  seller: B2bSeller | undefined
  problem: string | null | undefined
  onOpenSettings: () => void
}
export function SellerLine({ seller, problem, onOpenSettings }: Props) {
  if (problem)
    return (
      <ErrorNote>
        {problem} <SettingsLink onClick={onOpenSettings}>Відкрити налаштування</SettingsLink>
      </ErrorNote>
    )
  const facts = [seller?.name, seller?.edrpou, seller?.vat_payer ? 'платник ПДВ' : 'без ПДВ']
  return <p className="kx-hint">Постачальник: {dotted(...facts)}</p>
}
