import { useBriefState } from '@/core/useBriefState'

export interface Flash {
  text: string
  isOk: boolean
  /** Without it the message stays. */
  ms?: number
}
export const FLASH_MS = 3_500

/** A line about how something went, which goes by itself. */
export function useFlash() {
  const [flash, show] = useBriefState<Flash | null>(null, (shown) => shown?.ms)
  return {
    flash,
    show,
    succeed: (text: string, ms = FLASH_MS) => show({ text, isOk: true, ms }),
    fail: (text: string, ms = FLASH_MS) => show({ text, isOk: false, ms }),
  }
}
export type Flasher = ReturnType<typeof useFlash>
