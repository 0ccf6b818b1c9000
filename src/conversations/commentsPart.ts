import { loadable } from '@/core/loading/loadable'

/** The phone fetches it too, right after its first rows: it brings nothing else along. */
export const commentsPanel = loadable(async () => ({
  default: (await import('./InstagramCommentsPanel')).InstagramCommentsPanel,
}))
