import type { ReactNode } from 'react'

/** On a phone a form is longer than the screen: what is new at its end would stay unseen. */
export const bringIntoView = (news: HTMLElement | null) =>
  news?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })

/** Why a carrier or the server said no; nothing stands there without a reason. */
export const Problem = ({ children }: { children: ReactNode }) =>
  children ? (
    <p className="wb-problem" role="alert" ref={bringIntoView}>
      {children}
    </p>
  ) : null
