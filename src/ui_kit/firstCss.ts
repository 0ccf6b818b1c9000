import base from './base.css?inline'
import controls from './controls.css?inline'
import fonts from './fonts.css?inline'
import tokens from './tokens.css?inline'

/**
 * The part of the design style sheet that comes with the first bundle: signing in needs no more.
 * A layer of its own: a screen's CSS wins over the kit's, whatever loads first.
 */
const FIRST_CSS = `@layer kit{${[tokens, base, controls].join('')}}`

function styleElement(id: string) {
  const existing = document.getElementById(id)
  if (existing) return existing
  const style = document.createElement('style')
  style.id = id
  document.head.append(style)
  return style
}

/** The whole replaces its first part in the same place; nothing ever replaces the whole. */
export function putDesignCss(css: string) {
  // Apart: fonts that are declared anew load anew, and every text on the page is laid out again for them.
  const faces = styleElement('kordyx-fonts')
  if (!faces.textContent) {
    faces.textContent = fonts
    // Its letter first comes with the first sums, too late for them.
    document.fonts?.load('1em Geist', '₴').catch(() => {})
  }
  const style = styleElement('kordyx-design-css')
  if (css.length > (style.textContent?.length ?? 0)) style.textContent = css
}
export const injectFirstCss = () => putDesignCss(FIRST_CSS)
