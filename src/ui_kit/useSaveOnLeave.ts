import { type FocusEvent, useState } from 'react'
import { isTakenByDialog } from '@/core/fieldEntry'
import { TAB, useUnsaved } from '@/core/unsaved'

/**
 * For a field that saves itself when it is left. A dialog that comes by itself takes the focus in the middle of typing:
 * that saves nothing. The focus comes back, and whoever leaves the page instead is asked.
 */
export function useSaveOnLeave(isTyped: boolean, save: () => unknown) {
  const [isInterrupted, setInterrupted] = useState(false)
  useUnsaved(isTyped, isInterrupted ? undefined : TAB)
  return {
    leaving: {
      onFocus: () => setInterrupted(false),
      onBlur({ target, relatedTarget }: FocusEvent) {
        if (isTakenByDialog(target, relatedTarget)) setInterrupted(true)
        else void save()
      },
    },
  }
}
