import type { Theme } from './shell'
import { readText } from './storage'

let imposed: Theme | undefined
/** For a face that keeps a choice of its own, as the phone does: shared dialogs and menus then follow that one. */
export function imposeTheme(theme: Theme) {
  imposed = theme
}

/** Who has chosen none gets `usual`: dark before signing in, light in the workspace. */
export function storedTheme(usual: Theme): Theme {
  const stored = imposed ?? readText('theme')
  if (stored === null) return usual
  return stored === 'dark' ? 'dark' : 'light'
}

/** The class of the element that gives everything inside it the theme's colours. */
export const themeClass = (theme = storedTheme('light')) => (theme === 'dark' ? 'kx-root dark' : 'kx-root')
