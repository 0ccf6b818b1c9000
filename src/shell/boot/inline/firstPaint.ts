// A signed-in person never sees the landing page, and nobody the other theme's colours, while the application loads.
;(() => {
  try {
    const page = document.documentElement
    const isLight = localStorage.getItem('theme') === 'light'
    if (isLight) page.classList.add('starts-light')
    if (!localStorage.getItem('kordyx_token')) return
    page.style.background = isLight ? '#f7f7f5' : '#0E0E13'
    const rule = document.createElement('style')
    rule.textContent = '.prerender-landing{display:none}'
    document.head.appendChild(rule)
  } catch {}
})()
