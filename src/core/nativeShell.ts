/** The native web-view shell puts its bridge on the window; in a browser there is none. */
interface NativeBridge {
  isNativePlatform?: () => boolean
  getPlatform?: () => string
}
const bridge = () => (window as { Capacitor?: NativeBridge }).Capacitor

export function isNativeShell(): boolean {
  try {
    return Boolean(bridge()?.isNativePlatform?.())
  } catch {
    return false
  }
}
export const nativePlatform = () => bridge()?.getPlatform?.() ?? 'web'
