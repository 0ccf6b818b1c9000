// The only file that speaks to the native shell's plugins. In a browser there are none, and every call fails softly.
import { isNativeShell, nativePlatform } from '@/core/nativeShell'
import { safeHref } from '@/core/safeLink'

export type PushPermission = 'granted' | 'denied' | 'prompt' | 'prompt-with-rationale'

/** What the server puts into a notification. The push services deliver numbers as texts. */
export interface PushData {
  type?: string
  order_id?: number | string
  shop_id?: number | string
  thread_id?: number | string
  task_id?: number | string
}

interface Calls {
  App: { getInfo(): { build: string }; minimizeApp(): void }
  Keyboard: { setAccessoryBarVisible(to: { isVisible: boolean }): void; setStyle(to: { style: 'DARK' }): void }
  StatusBar: {
    setStyle(to: { style: 'LIGHT' | 'DARK' }): void
    setBackgroundColor(to: { color: string }): void
    setOverlaysWebView(to: { overlay: boolean }): void
  }
  Haptics: {
    impact(of: { style: 'HEAVY' | 'LIGHT' }): void
    selectionStart(): void
    selectionChanged(): void
    selectionEnd(): void
  }
  PushNotifications: {
    checkPermissions(): { receive: PushPermission }
    requestPermissions(): { receive: PushPermission }
    register(): void
    removeAllListeners(): void
  }
  NativeBiometric: {
    isAvailable(): { isAvailable: boolean; biometryType: number }
    verifyIdentity(prompt: { reason: string; title: string; subtitle: string }): void
  }
  WidgetBridge: {
    status(): { hasToken: boolean }
    setToken(to: { token: string; baseUrl: string }): void
    clear(): void
  }
  Share: { share(what: { title?: string; text?: string; url?: string; dialogTitle?: string }): void }
}

interface Events {
  App: { appStateChange: { isActive: boolean }; backButton: unknown }
  Keyboard: { keyboardWillShow: { keyboardHeight: number }; keyboardWillHide: unknown }
  PushNotifications: {
    registration: { value: string }
    registrationError: unknown
    pushNotificationActionPerformed: { notification?: { data?: PushData } }
  }
}

type Plugins = Record<string, Record<string, (...given: unknown[]) => unknown> | undefined>
type Given<Call> = Call extends (...given: infer List) => unknown ? List : never
type Answer<Call> = Call extends (...given: never[]) => infer Value ? Value : never

async function invoke(plugin: string, method: string, given: unknown[]): Promise<unknown> {
  const found = (window as { Capacitor?: { Plugins?: Plugins } }).Capacitor?.Plugins?.[plugin]
  if (!found?.[method]) throw new Error(`${plugin}.${method} is not available`)
  return found[method](...given)
}

/** Fails where the plugin is missing, or says no. */
export function callNative<P extends keyof Calls, M extends keyof Calls[P] & string>(
  plugin: P,
  method: M,
  ...given: Given<Calls[P][M]>
) {
  return invoke(plugin, method, given) as Promise<Answer<Calls[P][M]>>
}

/** For a call whose failure changes nothing. */
export function tellNative<P extends keyof Calls, M extends keyof Calls[P] & string>(
  plugin: P,
  method: M,
  ...given: Given<Calls[P][M]>
) {
  invoke(plugin, method, given).catch(() => {})
}

/** Returns the function that stops listening, also while the registration is still on its way. */
export function onNative<P extends keyof Events, E extends keyof Events[P] & string>(
  plugin: P,
  event: E,
  hear: (what: Events[P][E]) => void,
): () => void {
  const listening = invoke(plugin, 'addListener', [event, hear]).catch(() => null) as Promise<{ remove(): void } | null>
  return () => void listening.then((listener) => listener?.remove()).catch(() => {})
}

export const IS_IOS_NATIVE = typeof window !== 'undefined' && isNativeShell() && nativePlatform() === 'ios'

export function haptic(isHeavy = false) {
  if (!isNativeShell()) return
  callNative('Haptics', 'impact', { style: isHeavy ? 'HEAVY' : 'LIGHT' }).catch((problem) =>
    console.warn('haptics fail', problem),
  )
}

const PHONE_SCHEMES = /^(app-settings|tel|sms|mailto|viber|tg):/i

/** Addresses come from data too: one that would run as a script opens nothing. */
export function openExternal(address: string | null | undefined) {
  if (!address || !(PHONE_SCHEMES.test(address) || safeHref(address))) return
  if (isNativeShell()) location.href = address
  else window.open(address, '_blank', 'noopener')
}
