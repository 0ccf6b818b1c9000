import type { ReactNode } from 'react'
import { Mascot, SectionHead } from './primitives'

/** The closing call to open an account; its button is the child. */
export function SignupBand({ lead, children }: { lead: string; children: ReactNode }) {
  return (
    <section className="site-section" data-tight>
      <div className="site-band">
        <Mascot frame="happy" size={96} />
        <SectionHead title={'Створіть акаунт, а\u00a0рутину\u00a0лишіть Блимашу'} lead={lead} />
        {children}
      </div>
    </section>
  )
}
