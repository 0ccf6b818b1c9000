import { logout } from '@/core/api/browserSession'
import type { ShellContext } from '@/core/shell'
import { SettingsModal } from './SettingsModal'

export default function SettingsPage({ theme, setTheme, settingsSection }: ShellContext) {
  return (
    <SettingsModal
      asPage
      open
      onClose={() => history.back()}
      theme={theme}
      onSetTheme={setTheme}
      initialSection={settingsSection}
      onLogout={logout}
    />
  )
}
