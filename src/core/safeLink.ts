/** An address from data becomes a link only when it leads to a web page; else it is none. */
export function safeHref(address: unknown): string | undefined {
  return withScheme(address, /^https?:$/)
}
/** The same where an application may be meant, which has a scheme of its own; those that carry a script or a page are none. */
export function safeAppHref(address: unknown): string | undefined {
  return withScheme(address, /^(?!(javascript|vbscript|data|blob|filesystem|about|file|view-source):)/)
}
/** Pictures may also be made on this page. */
export function safePictureSrc(address: unknown): string | undefined {
  if (typeof address === 'string' && /^data:image\//i.test(address.trim())) return address.trim()
  return withScheme(address, /^(https?|blob):$/)
}
function withScheme(address: unknown, allowed: RegExp): string | undefined {
  if (typeof address !== 'string' || !address.trim()) return undefined
  try {
    const url = new URL(address.trim(), location.href)
    return allowed.test(url.protocol) ? address.trim() : undefined
  } catch {
    return undefined
  }
}
