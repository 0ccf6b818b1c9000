// Stands before the pre-rendered landing page: hides it before the first paint when something else will be shown.
;(() => {
  const root = document.documentElement
  let hasToken = false
  try {
    hasToken = Boolean(localStorage.getItem('kordyx_token'))
  } catch {}
  if (hasToken || location.pathname !== '/' || /[?&](auth|auth_token|token)=/.test(location.search))
    root.classList.add('no-prerender')
  const native = window as { androidBridge?: unknown; webkit?: { messageHandlers?: { bridge?: unknown } } }
  if (native.androidBridge || native.webkit?.messageHandlers?.bridge) {
    root.classList.add('native-shell')
    // The shell's keyboard takes its colours from here, from the first time on.
    root.style.colorScheme = 'dark'
  }
  // What stands in the root element is part of failure reports.
  document.currentScript?.remove()
})()
