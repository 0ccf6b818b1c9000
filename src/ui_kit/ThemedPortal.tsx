import { createContext, type ReactNode, use } from 'react'
import { createPortal } from 'react-dom'
import { themeClass } from '@/core/theme'

/** A class that a screen hands on to all that floats over it. */
export const PortalScope = createContext('')

/** At the end of the page the theme's tokens exist only inside a root of their own. */
export function ThemedPortal({ children }: { children: ReactNode }) {
  return createPortal(<div className={`${themeClass()} ${use(PortalScope)}`.trim()}>{children}</div>, document.body)
}
