import './firstScreen.css'
import './site.css'
import { type ReactNode, Suspense, useState } from 'react'
import { loadable } from '@/core/loading/loadable'
import type { Theme } from '@/core/shell'
import type { LegalKey } from '../legal/keys'
import { LandingFooter } from './LandingFooter'
import { LandingHeader } from './LandingHeader'
import { goToSignIn, goToSignUp } from './menu'
import { siteClass, useSiteTheme } from './useSiteTheme'

const LegalDocumentDialog = loadable(() => import('../legal/LegalDocumentDialog'))

interface Props {
  /** The legal document that is open at first. */
  legal?: LegalKey | null
  children: (theme: Theme) => ReactNode
}
/** What the landing and the marketing pages share: theme, header, footer and the reader of the legal documents. */
export function SiteFrame({ legal = null, children }: Props) {
  const [theme, setTheme] = useSiteTheme()
  const [openLegal, setOpenLegal] = useState(legal)
  return (
    <div id="top" className={siteClass(theme)}>
      <LandingHeader theme={theme} onSetTheme={setTheme} onLogin={goToSignIn} onSignup={goToSignUp} />
      <div className="site-header-room" aria-hidden />
      <main>{children(theme)}</main>
      <LandingFooter onOpenLegal={setOpenLegal} />
      <Suspense>
        {openLegal && <LegalDocumentDialog key={openLegal} name={openLegal} onClose={() => setOpenLegal(null)} />}
      </Suspense>
    </div>
  )
}
