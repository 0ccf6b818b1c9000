import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { themeClass } from '@/core/theme'

/** At the end of the page the theme's tokens exist only inside a root of their own. */
export function ThemedPortal({ children }: { children: ReactNode }) {
  return createPortal(<div className={themeClass()}>{children}</div>, document.body)
}
