import { type FocusEvent, useState } from 'react'
import { TAB, useUnsaved } from '@/core/unsaved'

/**
 * For a field that saves itself when it is left. A dialog that comes by itself takes the focus in the middle of typing:
 * that saves nothing. The focus comes back, and whoever leaves the page instead is asked.
 */
export function useSaveOnLeave(isTyped: boolean, save: () => unknown) {
  const [isInterrupted, setInterrupted] = useState(false)
  useUnsaved(isTyped, isInterrupted ? undefined : TAB)
  return {
    isInterrupted,
    leaving: {
      onFocus: () => setInterrupted(false),
      onBlur({ target, relatedTarget }: FocusEvent) {
        // A field of the dialog may take the focus before the dialog is known as a layer.
        const dialog = relatedTarget?.closest('[aria-modal="true"]')
        if (dialog && !dialog.contains(target)) setInterrupted(true)
        else void save()
      },
    },
  }
}
