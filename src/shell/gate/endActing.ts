/*
 * Restores the operator's session before loading the admin screen, and does neither if `mayReload`
 * refuses.
 */
import { restoreOperatorSession } from '@/core/api/browserSession'
import { leavePage } from '@/core/leavePage'
import { mayReload } from '@/core/unsaved'

/** The operator is himself again. */
export function endActing() {
  if (!mayReload()) return
  restoreOperatorSession()
  leavePage(() => location.assign('/?screen=admin'))
}
