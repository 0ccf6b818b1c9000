import type { ReactNode } from 'react'
import './publicPage.css'

/** One dark column, whatever theme this browser has chosen for the workspace. */
export const PublicFrame = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className="kx-root dark kx-pay-page">
    <main className={className}>{children}</main>
  </div>
)
