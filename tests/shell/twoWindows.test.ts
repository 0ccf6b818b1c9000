import { expect, prepare, signIn, test } from '../service'

test('two windows side by side: what one changes both show, and news is told in one', async ({ page, clock }) => {
  const { headers } = await signIn(page)
  const other = await page.context().newPage()
  await prepare(other)
  const told: string[] = []
  for (const window of [page, other]) {
    await window.exposeFunction('tell', (text: string) => told.push(text))
    await window.addInitScript(
      `new MutationObserver((changes) => {
        for (const { addedNodes } of changes)
          for (const node of addedNodes) if (node.querySelector?.('.alert-card')) tell(node.textContent)
      }).observe(document, { childList: true, subtree: true })`,
    )
    await window.clock.install()
  }
  const baselines = [page, other].map((window) => window.waitForResponse('**/api/orders/recent-new*'))
  await page.goto('/#chats')
  await other.goto('/#stock')
  for (const baseline of baselines) await (await baseline).finished()

  // Long before its next poll.
  const unread = other.locator('[data-nav="chats"] .menu-count')
  await expect(unread).toHaveText('5')
  await page.locator('.chat-row').first().click()
  await expect(unread).toHaveText('4')

  await page.getByTitle('Темна тема').click()
  await expect(other.locator('.kx-main')).toHaveClass(/dark/)

  const items = [{ sku: 'TK-450', qty: 1, price: 549 }]
  const { api_key } = await (await page.request.post('/api/shops/1/api-key', { headers })).json()
  const data = { external_id: '7001', customer: { name: 'Катерина' }, items }
  await expect(await page.request.post('/api/external/orders', { headers: { 'x-api-key': api_key }, data })).toBeOK()
  for (const window of [page, other]) {
    const answer = window.waitForResponse(
      async (one) => /recent-new/.test(one.url()) && /Катерина/.test(await one.text()),
    )
    await clock.pass(window, 31_000)
    await (await answer).finished()
    await window.clock.runFor(1_000)
    // On a busy machine, what one window stores takes up to a second to reach the other.
    await expect.poll(() => other.evaluate(() => localStorage.getItem('kx_order_alert_seen_v1'))).toBeTruthy()
  }
  expect(told).toEqual([expect.stringContaining('Катерина')])
})
