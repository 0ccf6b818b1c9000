/*
 * Puts its children in a dark root element and injects the kit's design styles in a layout effect,
 * so before the browser paints.
 */
import { type ReactNode, useLayoutEffect } from 'react'
import { injectDesignCss } from '@/ui_kit/designCss'
import './info.css'

export function InfoPage({ children }: { children: ReactNode }) {
  useLayoutEffect(() => {
    injectDesignCss()
  }, [])
  return <div className="kx-root dark site-info">{children}</div>
}
