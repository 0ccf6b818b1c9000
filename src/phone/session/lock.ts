/*
 * Decides when the signed-in phone is hidden behind a biometric check. The lock is tied to a
 * token: it is closed while the guarded token is still the current one, so signing in anew opens
 * it without a call to `unlock`. Whether the device has biometrics is asked once per page and
 * shared.
 */
import { useEffect, useState } from 'react'
import { getToken } from '@/core/api/browserSession'
import { readText } from '@/core/storage'
import { callNative, IS_IOS_NATIVE, onNative } from '../native'
import { isRecentIosApp } from './nativeBuild'

const RELOCK_AFTER_MS = 60_000
const TOUCH_ID = 1

type Biometry = { label: string } | null

async function askForBiometry(): Promise<Biometry> {
  if (!(await isRecentIosApp())) return null
  const { isAvailable, biometryType } = await callNative('NativeBiometric', 'isAvailable')
  return isAvailable ? { label: biometryType === TOUCH_ID ? 'Touch ID' : 'Face ID' } : null
}

let asked: Promise<Biometry> | undefined
function biometricAvailability() {
  // A failed question counts as no biometrics, and that answer too is kept until the page is
  // loaded again.
  asked ??= askForBiometry().catch(() => null)
  return asked
}

/** `undefined` until the phone has told. */
export function useBiometry() {
  const [biometry, setBiometry] = useState<Biometry>()
  useEffect(() => void biometricAvailability().then(setBiometry), [])
  return biometry
}

export const verifyBiometric = (label: string) =>
  callNative('NativeBiometric', 'verifyIdentity', { reason: 'Вхід у Kordyx', title: 'Kordyx', subtitle: label })

export const isBiometricLockOn = () => readText('kx_bio_lock') === '1'

/**
 * Read once as the module loads, so only a session that was there before this start is locked at
 * the start.
 */
const foundAtStart = getToken()

/** The lock closes at the start, and after a long absence. A password opens it too: it guards one session. */
export function useLock() {
  const biometry = useBiometry()
  const [guarded, setGuarded] = useState(() => (isBiometricLockOn() ? foundAtStart : null))
  const isClosed = guarded !== null && guarded === getToken()
  useEffect(() => {
    if (!IS_IOS_NATIVE) return
    let leftAt: number | null = null
    return onNative('App', 'appStateChange', ({ isActive }) => {
      const isLongAway = leftAt !== null && Date.now() - leftAt > RELOCK_AFTER_MS
      if (isActive && isLongAway && isBiometricLockOn()) setGuarded(getToken())
      // Repeated inactive events keep the first moment of leaving. Back after 61 seconds, 61 000
      // exceeds 60 000 and the lock closes; after exactly 60 it doesn't.
      leftAt = isActive ? null : (leftAt ?? Date.now())
    })
  }, [])
  // Only a `null` biometry lifts the lock. While it is still `undefined` the screen stays closed,
  // with no label yet.
  return { isLocked: isClosed && biometry !== null, label: biometry?.label, unlock: () => setGuarded(null) }
}
