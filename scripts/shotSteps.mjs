import { settled } from './settled.mjs'

/** One of the workspace's own events, once there is somebody to hear it. */
export async function send(page, name, detail) {
  await page.locator('.ord-no').first().waitFor()
  await settled(page)
  await page.evaluate(([name, detail]) => dispatchEvent(new CustomEvent(`kordyx:${name}`, { detail })), [name, detail])
}

export async function openOrder(page) {
  await page.locator('.ord-no').first().click()
  await page.getByRole('region', { name: 'Наступний крок' }).waitFor()
}

/** The same screen, opened anew, once the reads of these addresses fail. */
export async function reloadWithout(page, addresses) {
  await page.route(addresses, (route) => route.fulfill({ status: 500, json: {} }))
  await page.reload()
}

/** The card of the first order of a year that fits: `query` asks the service, `fits` looks at its rows. */
export async function openOrderThat(page, query, fits) {
  await page.locator('.ord-no').first().waitFor()
  const rows = await page.evaluate(async (query) => {
    const headers = { Authorization: `Bearer ${localStorage.getItem('kordyx_token')}` }
    return (await (await fetch(`/api/orders/list?period=all&page_size=200&${query}`, { headers })).json()).items
  }, query)
  const order = rows.find(fits)
  if (!order) throw new Error(`No such order: ${query} ${fits}`)
  await send(page, 'open-order', { q: order.order_id })
  const numbers = page.locator('.ord-no')
  while ((await numbers.count()) !== 1) await page.waitForTimeout(100)
  await numbers.click()
  await page.getByRole('region', { name: 'Наступний крок' }).waitFor()
}
