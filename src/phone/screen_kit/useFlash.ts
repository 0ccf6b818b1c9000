import { useEffect, useState } from 'react'

export interface Flash {
  text: string
  isOk: boolean
  /** Without it the message stays. */
  ms?: number
}
export const FLASH_MS = 3_500

/** A line about how something went, which goes by itself. */
export function useFlash() {
  const [flash, show] = useState<Flash | null>(null)
  useEffect(() => {
    if (!flash?.ms) return
    const timer = setTimeout(() => show(null), flash.ms)
    return () => clearTimeout(timer)
  }, [flash])
  return {
    flash,
    show,
    succeed: (text: string, ms = FLASH_MS) => show({ text, isOk: true, ms }),
    fail: (text: string, ms = FLASH_MS) => show({ text, isOk: false, ms }),
  }
}
export type Flasher = ReturnType<typeof useFlash>
