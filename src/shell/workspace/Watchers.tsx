import type { ShellContext } from '@/core/shell'
import ScannedSearch from '@/ui_kit/ScannedSearch'
import AccountWatch from './AccountWatch'
import OtherWindows from './OtherWindows'

/** What works behind every page and shows nothing: one script for all. */
export default function Watchers(shell: ShellContext) {
  return (
    <>
      <AccountWatch />
      <OtherWindows {...shell} />
      <ScannedSearch />
    </>
  )
}
