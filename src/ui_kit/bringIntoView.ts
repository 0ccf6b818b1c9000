import { prefersStillness } from './movement'

/** What has just come may stand out of sight: at the window's foot, or at the end of a form longer than the screen. */
export const bringIntoView = (news: Element | null) =>
  news?.scrollIntoView({ block: 'nearest', behavior: prefersStillness() ? 'auto' : 'smooth' })
