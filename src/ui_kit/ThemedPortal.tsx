import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { readText } from '@/core/storage'

/** At the end of the page the theme's tokens exist only inside a root of their own. */
export function ThemedPortal({ children }: { children: ReactNode }) {
  const theme = readText('theme') === 'dark' ? 'kx-root dark' : 'kx-root'
  return createPortal(<div className={theme}>{children}</div>, document.body)
}
