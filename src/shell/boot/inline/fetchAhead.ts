// Fetches side by side what the application will ask for one after the other: its next bundles and the session's user.
;(() => {
  let token: string | null = null
  let page = ''
  try {
    token = localStorage.getItem('kordyx_token')
    page = /^#(\w+)/.exec(location.hash)?.[1] || localStorage.getItem('kx_page') || 'orders'
  } catch {}
  const { pathname, search } = location
  const hasAddressToken = /[?&](auth_token|token)=/.test(search)
  // Somebody who signed in at one of these addresses may still be there.
  const isWorkspace = token && !hasAddressToken && /^\/(login|signup)?$/.test(pathname)
  if (isWorkspace) {
    const answer = fetch('/api/auth/me', { headers: { Authorization: `Bearer ${token}` } })
    answer.catch(() => {})
    window.__kxSessionAnswer = { token: String(token), answer }
  }
  const isSignIn =
    hasAddressToken ||
    /[?&]auth=/.test(search) ||
    /^\/(login|signup|connect-ai|reset-password|verify-email)$/.test(pathname)
  const wanted = isWorkspace
    ? ['workspace', `page:${page}`]
    : isSignIn
      ? ['signIn']
      : pathname === '/'
        ? ['landing']
        : []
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
