/**
 * Plays the native shell. It runs in the page, before its scripts: `page.addInitScript(playBridge, { platform: 'ios' })`.
 * `window.played` has the calls that were made, the answers that can be changed, and `fire` for the shell's events.
 */
export function playBridge({ platform = 'ios', build = 5, permission = 'prompt', isFaceKnown = true }) {
  const listeners = new Set()
  const played = {
    calls: [],
    permission,
    isFaceKnown,
    fire(event, what) {
      for (const listener of listeners) if (listener.event === event) listener.hear(what)
    },
  }
  const answers = {
    'App.getInfo': () => ({ build: String(build) }),
    'NativeBiometric.isAvailable': () => ({ isAvailable: true, biometryType: 2 }),
    'NativeBiometric.verifyIdentity': () => (played.isFaceKnown ? undefined : Promise.reject(new Error('Cancelled'))),
    'PushNotifications.checkPermissions': () => ({ receive: played.permission }),
    'PushNotifications.requestPermissions': () => {
      if (played.permission === 'prompt') played.permission = 'granted'
      return { receive: played.permission }
    },
    'PushNotifications.register': () => played.fire('registration', { value: 'played-iphone' }),
    'WidgetBridge.status': () => ({ hasToken: false }),
  }
  async function call(plugin, method, given, hear) {
    if (method === 'addListener') {
      const listener = { event: given, hear }
      listeners.add(listener)
      return { remove: () => listeners.delete(listener) }
    }
    played.calls.push(`${plugin}.${method}`)
    return answers[`${plugin}.${method}`]?.()
  }
  const anyName = (get) => new Proxy({}, { get: (_, name) => get(name) })
  window.played = played
  window.Capacitor = {
    isNativePlatform: () => true,
    getPlatform: () => platform,
    Plugins: anyName((plugin) => anyName((method) => (given, hear) => call(plugin, method, given, hear))),
  }
}
