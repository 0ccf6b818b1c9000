import type { Theme } from '@/core/shell'
import { imposeTheme } from '@/core/theme'

export let currentTheme: Theme = 'dark'

/** The palette hangs on the page's root, so sheets and menus at the end of the page have it too. */
export function publishTheme(theme: Theme) {
  currentTheme = theme
  imposeTheme(theme)
  document.documentElement.dataset.phone = theme
}
