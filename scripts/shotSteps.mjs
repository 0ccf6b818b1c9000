/** One of the workspace's own events, once there is somebody to hear it. */
export async function send(page, name, detail) {
  await page.locator('.ord-no').first().waitFor()
  await page.waitForLoadState('networkidle')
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
