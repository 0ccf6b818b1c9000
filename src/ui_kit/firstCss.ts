import base from './base.css?inline'
import controls from './controls.css?inline'
import { declareFonts } from './fonts'
import tokens from './tokens.css?inline'

/**
 * The part of the design style sheet that comes with the first bundle: signing in needs no more.
 * A layer of its own: a screen's CSS wins over the kit's, whatever loads first.
 */
const FIRST_CSS = `@layer kit{${[tokens, base, controls].join('')}}`

/** The whole replaces its first part in the same place; nothing ever replaces the whole. */
export function putDesignCss(css: string) {
  declareFonts()
  let style = document.getElementById('kordyx-design-css')
  if (!style) {
    style = document.createElement('style')
    style.id = 'kordyx-design-css'
    document.head.append(style)
  }
  if (css.length > (style.textContent?.length ?? 0)) style.textContent = css
}
export const injectFirstCss = () => putDesignCss(FIRST_CSS)
