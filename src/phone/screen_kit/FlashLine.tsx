/*
 * Shows a short message, or nothing for null; a failure gets the alert role, which screen readers
 * announce at once.
 */
import type { Flash } from './useFlash'

export const FlashLine = ({ flash }: { flash: Flash | null }) =>
  flash && (
    <p className="pw-flash" data-ink={flash.isOk ? 'green' : 'red'} role={flash.isOk ? 'status' : 'alert'}>
      {flash.text}
    </p>
  )
