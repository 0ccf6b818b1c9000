import { getToken } from '@/core/api/browserSession'
import { MINUTE } from '@/core/durations'
import { nativePlatform } from '@/core/nativeShell'
import { reportAppSeen } from './startData'

/** Tells the server, once per start, that the account is used in the app: as soon as somebody is signed in. */
export function reportAppOnceSignedIn() {
  const token = getToken()
  if (token) reportAppSeen(token, nativePlatform())
  else setTimeout(reportAppOnceSignedIn, MINUTE)
}
