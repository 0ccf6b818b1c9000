/** Opens the tab within the click; pop-up blockers refuse one that is opened when the file is ready. */
export function openPdfPlaceholderWindow(text = 'Завантаження PDF…'): Window | null {
  let opened: Window | null = null
  try {
    opened = window.open('', '_blank')
    if (!opened) return null
    const { document } = opened
    document.title = text
    document.body.style.cssText =
      'margin:0;min-height:100vh;display:grid;place-items:center;background:#1a1a1a;color:#666;font:14px system-ui,sans-serif'
    document.body.textContent = text
  } catch {}
  return opened
}
