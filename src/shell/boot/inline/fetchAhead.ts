// Fetches side by side what the application will ask for one after the other: its next bundles and the session's user.
;(() => {
  let token: string | null = null
  let page = ''
  try {
    token = localStorage.getItem('kordyx_token')
    page = /^#(\w+)/.exec(location.hash)?.[1] || localStorage.getItem('kx_page') || 'orders'
  } catch {}
  const isStart = location.pathname === '/'
  const asksForSignIn = /[?&](auth|auth_token|token)=/.test(location.search)
  if (token && isStart && !asksForSignIn) {
    const answer = fetch('/api/auth/me', { headers: { Authorization: `Bearer ${token}` } })
    answer.catch(() => {})
    window.__kxSessionAnswer = { token, answer }
  }
  const isSignIn = asksForSignIn || /^\/(login|signup|connect-ai|reset-password|verify-email)$/.test(location.pathname)
  const wanted = token && isStart ? ['workspace', `page:${page}`] : isSignIn ? ['signIn'] : isStart ? ['landing'] : []
  for (const name of wanted)
    for (const file of window.__kxBundles?.[name] ?? []) {
      const link = document.createElement('link')
      const isStyle = /\.css$/.test(file)
      link.rel = isStyle ? 'preload' : 'modulepreload'
      if (isStyle) link.as = 'style'
      link.crossOrigin = ''
      link.href = file
      document.head.appendChild(link)
    }
})()
