import type { FeatureTarget, ShellContext } from './shell'

export const OPEN_SETTINGS = 'kordyx:open-settings'
/** Whether the page changes: what lies open over it has to go first. */
export const isWayOut = (target: FeatureTarget) =>
  'page' in target || ('event' in target && target.event === OPEN_SETTINGS)

/** Takes the user to where a feature is. */
export function runFeatureTarget(target: FeatureTarget, shell: Pick<ShellContext, 'setPage' | 'setMarketplace'>) {
  if ('page' in target) {
    if (target.market) shell.setMarketplace(target.market)
    shell.setPage(target.page)
  } else if ('event' in target) {
    window.dispatchEvent(new CustomEvent(target.event, { detail: target.detail }))
  } else {
    window.open(target.url, '_blank', 'noopener')
  }
}
