import { useEffect } from 'react'
import type { ShellContext } from '@/core/shell'
import { keepFocus } from '@/ui_kit/keepFocus'
import ScannedSearch from '@/ui_kit/ScannedSearch'
import AccountWatch from './AccountWatch'
import OtherWindows from './OtherWindows'

/** What works behind every page and shows nothing: one script for all. */
export default function Watchers(shell: ShellContext) {
  useEffect(keepFocus, [])
  return (
    <>
      <AccountWatch />
      <OtherWindows {...shell} />
      <ScannedSearch />
    </>
  )
}
