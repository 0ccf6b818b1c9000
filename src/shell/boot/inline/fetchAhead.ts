// Fetches side by side what the application will ask for one after the other: its next bundles, the session's user and
// preferences, the shops and the first list.
;(() => {
  const { pathname, search, hash } = location
  const query = new URLSearchParams(search)
  const bundles = window.__kxBundles || {}
  let page = `page:${/^#(\w+)/.exec(hash)?.[1]}`
  const [, marketplace] = /^#orders\/(\w+)$/.exec(hash) || []
  let [token, shop, list] = [query.get('auth_token'), '', '']
  try {
    token = token || localStorage.getItem('kordyx_token')
    const shown = sessionStorage.getItem(`kx_tab_shop:${token?.slice(-12)}`)
    shop = shown ?? localStorage.getItem('kordyx_active_shop_id') ?? ''
    list = localStorage.getItem(`kx_first_list:${marketplace}`) || ''
    // An address that names no page opens the last one.
    if (!bundles[page]) page = `page:${localStorage.getItem('kx_page') || 'overview'}`
  } catch {}
  const native = (window as { Capacitor?: { isNativePlatform?: () => boolean } }).Capacitor
  const isPhone = query.get('native') === '1' || native?.isNativePlatform?.()
  // Somebody who signed in at one of these addresses may still be there.
  const isWorkspace = token && !query.has('token') && /^\/(login|signup)?$/.test(pathname)
  if (token && (isWorkspace || isPhone)) {
    const headers: Record<string, string> = { Authorization: `Bearer ${token}` }
    if (shop && !isPhone) headers['X-Active-Shop-Id'] = shop
    const answers: Record<string, Promise<Response>> = {}
    const addresses = ['/api/auth/me', '/api/me/ui-prefs', '/api/shops']
    if (marketplace && !isPhone)
      addresses.push(list || `/api/orders/list?marketplace=${marketplace}&days=30&page=1&page_size=50`)
    for (const address of addresses) {
      answers[address] = fetch(address, { headers })
      answers[address].catch(() => {})
    }
    window.__kxAsked = { token, shop, at: Date.now(), answers, isPhone }
  }
  const isSignIn =
    query.has('auth') ||
    query.has('token') ||
    /^\/(login|signup|connect-ai|reset-password|verify-email)$/.test(pathname)
  const wanted = isWorkspace ? ['workspace', page] : isSignIn ? ['signIn'] : pathname === '/' ? ['landing'] : []
  const files = (isPhone ? ['phone'] : wanted)
    .flatMap((name) => bundles[name] ?? [])
    .filter((file, index, all) => all.indexOf(file) === index)
  function ask(isStyle: boolean) {
    for (const file of files) {
      if (/\.css$/.test(file) !== isStyle) continue
      const link = document.createElement('link')
      // A mere preload of a sheet would be asked for again later, and the bundle would wait for that.
      link.rel = isStyle ? 'stylesheet' : 'modulepreload'
      if (isStyle) link.dataset.early = ''
      link.crossOrigin = ''
      link.href = file
      document.head.appendChild(link)
    }
  }
  ask(true)
  // On a slow network the page's own script has the start to itself: it is read while the others are on their way.
  let isAsked = false
  window.__kxFetchRest = () => {
    if (!isAsked) ask(false)
    isAsked = true
  }
  // Where the page itself came at once, nothing is gained by that: all scripts are compiled side by side.
  const [own] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (own && performance.now() - own.requestStart < 100) window.__kxFetchRest()
  else setTimeout(window.__kxFetchRest, 550)
})()
