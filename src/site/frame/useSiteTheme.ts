import { useLayoutEffect, useState } from 'react'
import type { Theme } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { storedTheme } from '@/core/theme'
import { injectDesignCss } from '@/ui_kit/designCss'

const PAGE_BACKGROUND = { dark: '#131318', light: '#f7f7f5' }

/** The classes of an element that gives the site's colours to everything in it. */
export const siteClass = (theme: Theme) => `kx-root kx-landing site${theme === 'dark' ? ' dark' : ''}`

export function useSiteTheme() {
  const [theme, setTheme] = useState(() => storedTheme('dark'))
  useLayoutEffect(() => {
    injectDesignCss()
    // The look of the first visit carries over to signing in. A stored choice is changed by the toggle alone.
    if (readText('theme') === null) writeText('theme', theme)
    for (const { style } of [document.documentElement, document.body]) style.backgroundColor = PAGE_BACKGROUND[theme]
  }, [theme])
  function chooseTheme(chosen: Theme) {
    writeText('theme', chosen)
    setTheme(chosen)
  }
  return [theme, chooseTheme] as const
}
