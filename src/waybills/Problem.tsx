import type { ReactNode } from 'react'

/** Why a carrier or the server said no; nothing stands there without a reason. */
export const Problem = ({ children }: { children: ReactNode }) =>
  children ? (
    <p className="wb-problem" role="alert">
      {children}
    </p>
  ) : null
