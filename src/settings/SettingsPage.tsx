/*
 * Shows the settings as a page in their own right, where closing means going one step back in the
 * browser history.
 */
import { logout } from '@/core/api/browserSession'
import type { ShellContext } from '@/core/shell'
import { SettingsModal } from './SettingsModal'

export default function SettingsPage({ theme, setTheme, settingsAsked }: ShellContext) {
  return (
    <SettingsModal
      asPage
      open
      onClose={() => history.back()}
      theme={theme}
      onSetTheme={setTheme}
      asked={settingsAsked}
      onLogout={logout}
    />
  )
}
