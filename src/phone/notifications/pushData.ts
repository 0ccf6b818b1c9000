import { useEffect, useState } from 'react'
import { getToken } from '@/core/api/browserSession'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { nativePlatform } from '@/core/nativeShell'
import { readText } from '@/core/storage'

import { callNative, IS_IOS_NATIVE, onNative, type PushData, type PushPermission, tellNative } from '../native'

const DEVICES = '/api/push/devices'
const ignore = () => {}

/** What the push service has called this phone in this run. */
let deviceToken: string | null = null

function registerDevice(token: string) {
  deviceToken = token
  // An operator's phone must not get the notifications of the seller whom he looks in on.
  if (!getToken() || readText('kordyx_impersonation_email')) return
  sendJson('POST', DEVICES, { token, platform: nativePlatform() }).catch(ignore)
}

export function forgetDevice() {
  if (deviceToken) sendJson('DELETE', DEVICES, { token: deviceToken }).catch(ignore)
}

/** Listens from the start: a notification tapped before the sign-in waits here until somebody takes it. */
export function useTappedNotification() {
  const [tapped, setTapped] = useState<PushData>()
  useEffect(() => {
    if (!IS_IOS_NATIVE) return
    const stops = [
      onNative('PushNotifications', 'registration', ({ value }) => registerDevice(value)),
      onNative('PushNotifications', 'registrationError', (problem) => console.warn('push registration error', problem)),
      onNative('PushNotifications', 'pushNotificationActionPerformed', (tap) => setTapped(tap.notification?.data)),
    ]
    return () => {
      for (const stop of stops) stop()
      tellNative('PushNotifications', 'removeAllListeners')
    }
  }, [])
  return { tapped, onTaken: () => setTapped(undefined) }
}
export type TappedNotification = ReturnType<typeof useTappedNotification>

const checkPermission = async () => (await callNative('PushNotifications', 'checkPermissions')).receive

/** Asks the person where the system still lets us, and registers the phone once it may be notified. */
export async function enablePush(): Promise<PushPermission> {
  const known = await checkPermission()
  const mayAsk = known === 'prompt' || known === 'prompt-with-rationale'
  const permission = mayAsk ? (await callNative('PushNotifications', 'requestPermissions')).receive : known
  if (permission === 'granted') await callNative('PushNotifications', 'register')
  return permission
}

/** As the system has it when the caller comes on the screen; none outside the iPhone app. */
export function usePushPermission() {
  const [permission, setPermission] = useState<PushPermission>()
  useEffect(() => {
    if (IS_IOS_NATIVE) checkPermission().then(setPermission, () => setPermission('denied'))
  }, [])
  return [permission, setPermission] as const
}

export const usePushStatus = () => useRead('/api/push/status')
export const sendTestPush = () => sendJson('POST', '/api/push/test', {})
