/** The start page has asked for the first screen's style sheets: nothing of it may be drawn before they are here. */
export function earlyStyles(): Promise<unknown> {
  const links = document.querySelectorAll<HTMLLinkElement>('link[data-early]')
  return Promise.all(
    [...links].map(
      (link) =>
        link.sheet ??
        new Promise((resolve) => {
          link.addEventListener('load', resolve)
          link.addEventListener('error', resolve)
        }),
    ),
  )
}
