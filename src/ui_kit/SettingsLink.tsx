import type { ReactNode } from 'react'
import { canDo } from '@/core/rights'

/** Within a text, to settings that are not open to every member: who may not change them reads whom to ask. */
export const SettingsLink = ({ onClick, children }: { onClick: () => void; children: ReactNode }) =>
  canDo('settings') ? (
    <button type="button" className="kx-op-link" onClick={onClick}>
      {children}
    </button>
  ) : (
    '(попросіть власника акаунта)'
  )
