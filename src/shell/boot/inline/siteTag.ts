;(() => {
  const queue: unknown[] = []
  window.dataLayer = window.dataLayer || queue
  window.gtag = window.gtag || gtag
  function gtag() {
    // biome-ignore lint/complexity/noArguments: the site tag takes commands only in this form
    window.dataLayer?.push(arguments)
  }
})()
