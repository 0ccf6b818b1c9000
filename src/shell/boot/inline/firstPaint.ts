// A signed-in person never sees the landing page, nor the other theme's colour, while the application loads.
;(() => {
  try {
    if (!localStorage.getItem('kordyx_token')) return
    const isLight = localStorage.getItem('theme') === 'light'
    document.documentElement.style.background = isLight ? '#f7f7f5' : '#0E0E13'
    const rule = document.createElement('style')
    rule.textContent = '.prerender-landing{display:none}'
    document.head.appendChild(rule)
  } catch {}
})()
