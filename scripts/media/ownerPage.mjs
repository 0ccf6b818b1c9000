/** A signed-in page for pictures: nothing moves, and the mascot does not speak up. */
export async function openOwnerPage(browser, { token, user }, { theme, ...options }) {
  const page = await browser.newPage({
    locale: 'uk-UA',
    timezoneId: 'Europe/Kyiv',
    reducedMotion: 'reduce',
    ...options,
  })
  await page.addInitScript(
    (keys) => {
      for (const [key, value] of Object.entries(keys)) localStorage.setItem(key, value)
      sessionStorage.setItem('kx_glass', 'fast')
      sessionStorage.setItem('gb_seen_tour_offer', '1')
      sessionStorage.setItem('gb_nudge_at', String(Number.MAX_SAFE_INTEGER))
    },
    { theme, kx_tg_channel_card_off: '1', kordyx_token: token, kordyx_user: JSON.stringify(user) },
  )
  return page
}
