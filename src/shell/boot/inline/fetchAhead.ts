// Fetches side by side what the application will ask for one after the other: its next bundles, the session's user, the
// shops and the first list.
;(() => {
  const { pathname, search, hash } = location
  const query = new URLSearchParams(search)
  let token = query.get('auth_token')
  const bundles = window.__kxBundles || {}
  let page = `page:${/^#(\w+)/.exec(hash)?.[1]}`
  try {
    token = token || localStorage.getItem('kordyx_token')
    // An address that names no page opens the last one.
    if (!bundles[page]) page = `page:${localStorage.getItem('kx_page') || 'overview'}`
  } catch {}
  // Somebody who signed in at one of these addresses may still be there.
  const isWorkspace = token && !query.has('token') && /^\/(login|signup)?$/.test(pathname)
  if (token && isWorkspace) {
    const headers = { Authorization: `Bearer ${token}` }
    const answer = fetch('/api/auth/me', { headers })
    const shops = fetch('/api/shops', { headers })
    for (const one of [answer, shops]) one.catch(() => {})
    window.__kxSessionAnswer = { token, answer }
    window.__kxShopsAnswer = shops
    askFirstList(token)
  }
  function askFirstList(token: string) {
    const [, marketplace] = /^#orders\/(\w+)$/.exec(hash) || []
    if (!marketplace) return
    let [address, shop] = ['', '']
    try {
      address = localStorage.getItem(`kx_first_list:${marketplace}`) || ''
      shop = localStorage.getItem('kordyx_active_shop_id') || ''
    } catch {}
    address = address || `/api/orders/list?marketplace=${marketplace}&days=30&page=1&page_size=50`
    const headers: Record<string, string> = { Authorization: `Bearer ${token}` }
    if (shop) headers['X-Active-Shop-Id'] = shop
    const answer = fetch(address, { headers })
    answer.catch(() => {})
    window.__kxFirstList = { address, token, shop, answer, at: Date.now() }
  }
  const isSignIn =
    query.has('auth') ||
    query.has('token') ||
    /^\/(login|signup|connect-ai|reset-password|verify-email)$/.test(pathname)
  const wanted = isWorkspace ? ['workspace', page] : isSignIn ? ['signIn'] : pathname === '/' ? ['landing'] : []
  for (const name of wanted)
    for (const file of bundles[name] ?? []) {
      const link = document.createElement('link')
      const isStyle = /\.css$/.test(file)
      link.rel = isStyle ? 'preload' : 'modulepreload'
      if (isStyle) link.as = 'style'
      link.crossOrigin = ''
      link.href = file
      document.head.appendChild(link)
    }
})()
