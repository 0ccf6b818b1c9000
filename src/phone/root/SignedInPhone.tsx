import { useEffect, useMemo } from 'react'
import { refreshKeys } from '@/core/api/reads'
import { isShutOut, storedUser } from '@/core/session'
import type { Theme } from '@/core/shell'
import { writeJson } from '@/core/storage'
import { useSharedSession } from '@/core/useSharedSession'
import { PhoneMainScreen } from '../main/PhoneMainScreen'
import { shopEntries } from '../main/shopChoice'
import { IS_IOS_NATIVE } from '../native'
import { enablePush, type TappedNotification } from '../notifications/pushData'
import { buildMobilePermissions, publishPermissions } from '../permissions'
import { BiometricLockScreen } from '../session/BiometricLockScreen'
import { useLock } from '../session/lock'
import { leaveLockedSession, leaveToOther } from '../session/phoneSession'
import { syncWidgetToken } from '../session/widgetToken'
import { BlockedScreen, ErrorScreen, NoShopScreen } from './gateScreens'
import { usePhoneShops, useSessionUser } from './rootData'

interface Props {
  session: string
  theme: Theme
  setTheme: (theme: Theme) => void
  notification: TappedNotification
  /** By the sign-in, when the session has ended over something typed. */
  isCovered: boolean
}

/** Lives as long as one session: all that it has read and chosen goes with it. */
export function SignedInPhone(props: Props) {
  const user = useSessionUser()
  const shops = usePhoneShops()
  const lock = useLock()
  const entries = useMemo(() => shops.data && shopEntries(shops.data.shops ?? []), [shops.data])
  // Until the server has answered: else a member would start on a tab that is closed to him.
  const perm = useMemo(() => buildMobilePermissions(user ?? storedUser()), [user])
  publishPermissions(perm)

  const { session, isCovered: isSignedOut } = props
  const own = (user ?? storedUser())?.id
  useSharedSession(isSignedOut ? undefined : own, () => leaveToOther(session, own))
  useEffect(() => {
    if (!user || isSignedOut) return
    const known = storedUser()
    const isGivenOther = JSON.stringify(known?.permissions) !== JSON.stringify(user.permissions)
    // What was refused while the bill was open.
    const isLetInAgain = Boolean(known?.access_blocked) && !isShutOut(user)
    writeJson('kordyx_user', user)
    // ФОПи that are opened or closed to a member while the app is open: their list is read at the start only.
    if (isGivenOther || isLetInAgain) void refreshKeys('/api/')
    void syncWidgetToken(user)
    if (IS_IOS_NATIVE && !user.impersonated) enablePush().catch((problem) => console.warn('push setup', problem))
  }, [user, isSignedOut])

  const handleRetry = () => void refreshKeys('/api/')

  function screen() {
    if (user && isShutOut(user)) return <BlockedScreen note={user.admin_block_note} />
    if (!entries?.[0] && shops.error && !shops.isValidating)
      return <ErrorScreen text={shops.error.message} onRetry={handleRetry} />
    if (!entries) return <main className="ph-gate">Завантаження…</main>
    const [first, ...others] = entries
    if (!first) return <NoShopScreen onReload={handleRetry} />
    const isCovered = lock.isLocked || props.isCovered
    return <PhoneMainScreen {...props} user={user} perm={perm} entries={[first, ...others]} isCovered={isCovered} />
  }

  if (lock.isLocked && !lock.label) return <main className="ph-gate" data-dark />
  return (
    <>
      {screen()}
      {lock.isLocked && lock.label && (
        <BiometricLockScreen label={lock.label} onUnlock={lock.unlock} onSignOut={leaveLockedSession} />
      )}
    </>
  )
}
