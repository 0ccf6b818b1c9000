/*
 * Holds the site's menu as data, together with the functions that follow its targets. Both the
 * desktop and the phone menu take their items from `landingMenu`, so a change here reaches both. A
 * target is either a section of the landing or an address: `goTo` scrolls when the section is on
 * the page and otherwise loads what `hrefOf` returns.
 */
import { SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { prefersStillness } from '@/ui_kit/movement'
import { SIGNIN_URL, SIGNUP_URL } from '../content/links'
import { MARKETING_MODULES, moduleHref, moduleTabLabel } from '../content/modules'
import { MARKETING_SEGMENTS, segmentHref } from '../content/segments'

export interface MenuItem {
  label: string
  /** "#" with the id of a section of the landing, or an address. */
  target: string
  /**
   * Its presence changes how an item behaves: on the phone a tap then unfolds the row instead of
   * going to `target`, while on the desktop the button still goes there.
   */
  sub?: readonly MenuItem[]
}

/**
 * Labels are used as React keys and, on the phone, to remember the unfolded row, so they must
 * differ within one level.
 */
export const LANDING_MENU: readonly MenuItem[] = [
  {
    label: 'Можливості',
    target: '#modules',
    sub: MARKETING_MODULES.map((one) => ({ label: moduleTabLabel(one), target: moduleHref(one.slug) })),
  },
  {
    label: 'Для кого',
    target: '#segments',
    sub: MARKETING_SEGMENTS.map((one) => ({ label: one.title, target: segmentHref(one.slug) })),
  },
  { label: 'Інтеграції', target: '/integrations' },
  {
    label: 'Ресурси',
    target: '#faq',
    sub: [
      { label: 'Блог', target: '/blog' },
      { label: 'Порівняння з іншими CRM', target: '#compare' },
      { label: 'Що нового', target: '/changelog' },
      { label: 'API для свого сайту', target: '/integration' },
      { label: 'Оплата за IBAN — безкоштовно', target: '/iban' },
      { label: 'Питання й відповіді', target: '#faq' },
      { label: 'Написати в підтримку', target: SUPPORT_BOT_CHAT },
    ],
  },
]

/**
 * The default is read at each call, so the answer follows the current address. On "/blog" the list
 * gains a first item leading home; on the two landing paths it is returned as it stands.
 */
export const landingMenu = (path = location.pathname): readonly MenuItem[] =>
  path === '/' || path === '/ru/' ? LANDING_MENU : [{ label: 'Головна', target: '/' }, ...LANDING_MENU]

/**
 * "#faq" becomes "/#faq", which works from any page; "/blog" and full addresses come back
 * unchanged.
 */
export const hrefOf = (target: string) => (target.startsWith('#') ? `/${target}` : target)
export const scrollBehavior = (): ScrollBehavior => (prefersStillness() ? 'instant' : 'smooth')

/**
 * For "#faq" it looks for the id "faq". If the element is missing, as on a page without that
 * section, the browser is sent to "/#faq" instead. An address skips the search altogether.
 */
export function goTo(target: string) {
  const section = target.startsWith('#') && document.getElementById(target.slice(1))
  if (section) section.scrollIntoView({ behavior: scrollBehavior(), block: 'start' })
  else location.assign(hrefOf(target))
}

export const goToSignIn = () => location.assign(SIGNIN_URL)
export const goToSignUp = () => location.assign(SIGNUP_URL)
