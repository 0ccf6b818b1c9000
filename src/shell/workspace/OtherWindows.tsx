import { useEffect } from 'react'
import { shareRefreshes } from '@/core/api/otherWindows'
import { sendEvent } from '@/core/events'
import type { ShellContext } from '@/core/shell'
import { storedTheme } from '@/core/theme'

/** Keeps this window in step with the user's others in the same browser. */
export default function OtherWindows({ setTheme }: ShellContext) {
  useEffect(shareRefreshes, [])
  useEffect(() => {
    function follow({ key }: StorageEvent) {
      // Dialogs and menus take the stored theme: beside the old one they would stand out.
      if (key === 'theme') setTheme(storedTheme('light'))
      if (key?.startsWith('kordyx_channels')) sendEvent('channels-changed')
    }
    window.addEventListener('storage', follow)
    return () => window.removeEventListener('storage', follow)
  }, [setTheme])
  return null
}
