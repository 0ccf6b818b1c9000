/*
 * Plays a new build coming out under an open page. Either the page's check of the start page
 * (`?_chk=`) is answered with another script's name, or a bundle is refused with a 404. A reload
 * that the page makes by itself shows as `_v=` in the address. The tests look at when it comes and
 * at what it must not cost: a text, a cart, or an order on its way to the screen.
 */
import { playBridge } from '../phone/bridge.mjs'
import { expect, holdAnswers, signIn, test } from '../service'

// Automated browsers are never reloaded: this one says that it is none.
test.use({ userAgent: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/140.0 Safari/537.36' })

/** Each puts something on the page that a reload would take from somebody, and returns what removes it. */
const BLOCKERS = {
  'unsent text': () => {
    // It holds text but not the focus, so the text alone has to keep the page.
    const note = document.createElement('textarea')
    note.value = 'Передзвонити о 15:00'
    document.body.append(note)
    return () => note.remove()
  },
  'a field with the focus': () => {
    // The opposite case: the field is empty, and only the focus speaks for it.
    const field = document.createElement('input')
    document.body.append(field)
    field.focus()
    return () => field.remove()
  },
  'a dialog': () => {
    const dialog = document.createElement('div')
    dialog.role = 'dialog'
    document.body.append(dialog)
    return () => dialog.remove()
  },
  'a sheet': () => {
    document.body.classList.add('kx-sheet-open')
    return () => document.body.classList.remove('kx-sheet-open')
  },
  'a layer that nobody has named': () => {
    const layer = document.createElement('div')
    // It has no role and no class. Only its fixed place over the lower half of the window and its
    // z-index tell that it covers something.
    layer.style.cssText = 'position:fixed;inset:50% 0 0;z-index:40'
    document.body.append(layer)
    return () => layer.remove()
  },
  'a running job': () => {
    window.__kxBusy = 1
    return () => {
      window.__kxBusy = 0
    }
  },
}

test('a new build waits until nothing can be lost, then the page reloads once', async ({ page }) => {
  await signIn(page)
  await page.clock.install()
  await page.goto('/#orders')
  const heading = page.getByRole('heading', { name: 'Замовлення' }).first()
  await expect(heading).toBeVisible()
  await page.route('**/?_chk=*', (route) => route.fulfill({ body: '<script src="/assets/index-new.js"></script>' }))
  // Begun before the clock moves, since the check may leave while it runs.
  const asked = page.waitForRequest('**/?_chk=*')
  await page.clock.runFor(5_000)
  await asked

  for (const [name, block] of Object.entries(BLOCKERS)) {
    // A function cannot leave the page as a value, so the test keeps a handle and calls the
    // function through it later. The blockers run in the page as well and can use nothing of this
    // module.
    const unblock = await page.evaluateHandle(block)
    // A whole minute with the new build already announced: each blocker has to hold the reload by
    // itself.
    await page.clock.runFor(60_000)
    expect(page.url(), name).not.toContain('_v=')
    // A press of a key counts as activity: the idle time starts anew for the next one.
    await page.keyboard.press('Shift')
    await unblock.evaluate((remove) => remove())
  }
  // The true start page answers again before the reload. Otherwise the reloaded page could be told
  // of a new build once more, and the address would not stay the same to the end.
  await page.unroute('**/?_chk=*')
  await expect(async () => {
    await page.clock.runFor(10_000)
    expect(page.url()).toContain('_v=')
  }).toPass()
  await expect(heading).toBeVisible()
  const address = page.url()
  await page.clock.runFor(200_000)
  expect(page.url()).toBe(address)
})

for (const { place, name } of [
  { place: '#tasks', name: 'Нова задача' },
  // Typed over a record that is there.
  { place: '#settings', name: 'Імʼя' },
])
  test(`a page that a new build has replaced comes back with what was being written in «${name}»`, async ({ page }) => {
    await signIn(page)
    // What takes the text along comes after the first screen.
    await Promise.all([page.waitForResponse('**/assets/Troubles-*.js'), page.goto(`/${place}`)])
    const field = page.getByRole('textbox', { name })
    await field.fill('Передзвонити Оксані')
    await page.route('**/?_chk=*', (route) => route.fulfill({ body: '<script src="/assets/index-new.js"></script>' }))
    // The bundle is refused twice, as if its build were gone; after that the route steps aside and
    // the screen can open.
    await page.route('**/assets/StockScreen-*.js*', (route) => route.fulfill({ status: 404 }), { times: 2 })
    await page.evaluate(() => {
      location.hash = '#stock'
    })
    await expect(page.getByRole('heading', { name: 'Склад', exact: true })).toBeVisible()
    await page.goBack()
    await expect(field).toHaveValue('Передзвонити Оксані')
  })

test('a buyer who comes back to a storefront is not reloaded for a new build: his cart would be empty', async ({
  page,
}) => {
  await page.goto('/s/dim-kovalchuk')
  await page.getByText('Додати в кошик').first().click()
  await expect(page.getByRole('button', { name: /^Замовити/ })).toBeVisible()
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await page.evaluate(() => {
    document.dispatchEvent(new Event('visibilitychange'))
    // A check sent at once by the event would leave before this request. When `/api/blog` is in
    // the list, the absence of the check therefore means something.
    return fetch('/api/blog').then((answer) => answer.text())
  })
  expect(asked).toContain('/api/blog')
  // Only the pathnames are kept, so `/?_chk=…` would stand here as `/`.
  expect(asked).not.toContain('/')
})

test('an order opened by a notification is not lost to a build that came out meanwhile', async ({ page }) => {
  await page.clock.install()
  await page.addInitScript(playBridge, {})
  const { headers } = await signIn(page)
  await page.goto('/?native=1')
  await expect(page.getByText(/· спочатку нові$/)).toBeVisible()
  const { items } = await (await page.request.get('/api/orders/list?marketplace=prom', { headers })).json()
  await page.clock.runFor(30_000)
  await page.route('**/?_chk=*', (route) => route.fulfill({ body: '<script src="/assets/index-new.js"></script>' }))
  // The order's answer is held back, so that the check of the build ends while the order is still
  // on its way.
  const release = await holdAnswers(page, `**/api/orders/${items[0].id}`)

  const checked = page.waitForResponse('**/?_chk=*')
  await page.evaluate((order_id) => {
    // The notification and the focus come in one step, so opening the order and checking for a
    // build overlap.
    window.played.fire('pushNotificationActionPerformed', { notification: { data: { type: 'order', order_id } } })
    window.dispatchEvent(new Event('focus'))
  }, items[0].id)
  await (await checked).finished()
  // Ten seconds with the new build known and the order not yet shown. A reload now would lose the
  // notification, and no dialog would follow the release.
  await page.clock.runFor(10_000)
  release()
  await expect(page.getByRole('dialog', { name: /^Замовлення №/ })).toBeVisible()
})
