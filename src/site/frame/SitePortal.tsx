import { type ReactNode, useCallback } from 'react'
import { createPortal } from 'react-dom'
import type { Theme } from '@/core/shell'
import { addDialog } from '@/ui_kit/layers'
import { siteClass } from './useSiteTheme'

export function SitePortal({ theme, children }: { theme: Theme; children: ReactNode }) {
  return createPortal(<div className={siteClass(theme)}>{children}</div>, document.body)
}

/** A ref for a modal element: Escape, the focus and the page's scrolling are seen to. `onClose` must not change. */
export const useDialogLayer = (onClose: () => void) =>
  useCallback((element: HTMLDivElement) => addDialog({ element, onClose }), [onClose])
