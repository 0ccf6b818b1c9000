import { escapeHtml } from '@/core/format'

interface Page {
  title: string
  style: string
  /** Markup: whatever comes from outside is escaped by the caller. */
  body: string
}
export const pageHtml = ({ title, style, body }: Page): string =>
  `<!doctype html><html lang="uk"><head><meta charset="utf-8"><title>${escapeHtml(title)}</title><style>
${style}
</style></head><body>${body}</body></html>`

/** For `@page`, in place of the browser's own lines: they would name the minute and the address of the page. */
export const SHEET_NUMBERS =
  '@top-left{content:""}@bottom-right{content:counter(page) " з " counter(pages);font:11px Arial,sans-serif}'

const SETTLE_MS = 250

/** Opens the browser's print dialog for a whole page. It needs no window of its own, so nothing can block it. */
export function printPage(html: string) {
  const frame = document.createElement('iframe')
  frame.ariaHidden = 'true'
  frame.tabIndex = -1
  frame.style.cssText = 'position:fixed;right:0;bottom:0;width:0;height:0;border:0'
  document.body.append(frame)
  const page = frame.contentDocument
  if (!page) return frame.remove()
  page.open()
  page.write(html)
  page.close()
  const print = () => {
    try {
      frame.contentWindow?.focus()
      frame.contentWindow?.print()
    } catch {}
    setTimeout(() => frame.remove(), 1000)
  }
  if (page.readyState === 'complete') setTimeout(print, SETTLE_MS)
  else frame.addEventListener('load', () => setTimeout(print, SETTLE_MS), { once: true })
}
