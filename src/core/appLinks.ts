/**
 * A link to a call or a chat opens another application. The browser then tells the page that it is about to go, as for any
 * link, but the page stays: nobody may be asked about what he has typed.
 */
const APP_STARTS_MS = 1_000
let calledAt = Number.NEGATIVE_INFINITY

export function openApp(address: string) {
  calledAt = performance.now()
  location.href = address
}

function noteAppLink({ target, timeStamp }: Event) {
  const link = target instanceof Element && target.closest('a')
  // ":" is a link without an address.
  if (link && !/^(http|blob|:)/.test(link.protocol)) calledAt = timeStamp
}
export const watchAppLinks = () => window.addEventListener('click', noteAppLink, true)

/** Whether the page is told to go only because an application opens. */
export const isAppOpening = (leaving: Event) => leaving.timeStamp - calledAt <= APP_STARTS_MS
