import type { Page, WebSocketRoute } from '@playwright/test'
import { knownChromium } from '../../scripts/chromium.mjs'
import { expect, signIn, test } from '../service'
import { openCard, openShops } from '../shops/editorPage'
import { play } from './outside'

test.use({
  launchOptions: {
    executablePath: knownChromium(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
      '--allow-loopback-in-peer-connection',
    ],
  },
})

const READY = 'Трубка в браузері на звʼязку'
const callDialog = (page: Page) => page.getByRole('dialog', { name: 'Дзвінок', exact: true })

async function switchOn(page: Page) {
  const session = await signIn(page)
  await openShops(page, { shopId: 1 })
  const card = await openCard(page, 'Viber-телефонія · E-chat')
  await card.getByLabel('API KEY номера').fill('echat-key-0123456789')
  await card.getByLabel('Номер Viber-телефонії').fill('380441112233')
  await card.getByRole('button', { name: 'Підключити' }).click()
  await card.getByRole('switch', { name: 'Дзвонити з браузера' }).click()
  await expect(card).toContainText(READY)
  return { card, ...session }
}
async function openBuyerLine(page: Page) {
  const buyer = await page.context().newPage()
  await buyer.goto('/outside')
  await expect(buyer.getByText('Лінія для дзвінків у браузер: вільна')).toBeVisible()
  await page.bringToFront()
  return buyer
}
/** Resolves once the speaker gets more than silence. */
const hearsBuyer = (page: Page) =>
  page.locator('audio[data-softphone]').evaluate(async ({ srcObject }: HTMLAudioElement) => {
    const sound = new AudioContext()
    const meter = new AnalyserNode(sound)
    sound.createMediaStreamSource(srcObject as MediaStream).connect(meter)
    const samples = new Float32Array(meter.fftSize)
    while (!samples.some((sample) => Math.abs(sample) > 0.01)) {
      await new Promise(requestAnimationFrame)
      meter.getFloatTimeDomainData(samples)
    }
  })

test('a call is answered in the browser and heard; a second one meanwhile is missed', async ({ page }) => {
  const { headers } = await switchOn(page)
  const lastCalls = async () => (await (await page.request.get('/api/binotel/history', { headers })).json()).items
  await openBuyerLine(page)
  await play(page, 'ring', { line: 'echat:1' })
  await callDialog(page).getByRole('button', { name: 'Відповісти' }).click()
  await expect(callDialog(page)).toContainText('Розмова · 0:')
  await hearsBuyer(page)

  await play(page, 'ring', { line: 'echat:1', phone: '0990001122' })
  await expect
    .poll(async () => (await lastCalls())[0])
    .toMatchObject({ phone_normalized: '380990001122', missed: true })
  await callDialog(page).getByRole('button', { name: 'Завершити' }).click()
  await expect
    .poll(async () => (await lastCalls())[1])
    .toMatchObject({ provider: 'echat', disposition: 'ANSWER', manager: 'Олена Ковальчук' })
})

test('a call that the page asked for is taken without ringing, and ends when the buyer hangs up', async ({ page }) => {
  await switchOn(page)
  await openBuyerLine(page)
  const registered = page
    .waitForEvent('websocket')
    .then((socket) => socket.waitForEvent('framereceived', ({ payload }) => String(payload).startsWith('SIP/2.0 200')))
  await page.goto('/?again#calls')
  await registered
  const number = page.getByRole('textbox', { name: 'Номер телефону' })
  await page.getByRole('button', { name: 'Набрати номер' }).click()
  await number.fill('0671112233')
  await page.getByRole('button', { name: 'Скасувати' }).click()
  await expect(number).toBeHidden()
  // The one that was left there gives way to the next.
  await page.getByRole('button', { name: 'Набрати номер' }).click()
  await expect(number).toBeFocused()
  await page.keyboard.type('+380 99 000 11 22')
  await page.keyboard.press('Enter')
  await expect(callDialog(page)).toContainText('Розмова · 0:')
  await play(page, 'hang-up')
  await expect(callDialog(page)).toBeHidden()
})

test('a lost socket comes back, also when the first attempt finds no network', async ({ page }) => {
  let line: WebSocketRoute | undefined
  await page.routeWebSocket('**/api/echat-voip/sip', (socket) => {
    line = socket
    socket.connectToServer()
  })
  const { card } = await switchOn(page)
  await page.route('**/api/echat-voip/softphone', (route) => route.abort(), { times: 1 })
  await line?.close()
  await expect(card).toContainText('Підключаю трубку…')
  await expect(card).toContainText(READY)
})

test('a call rings in every window, and refused in one of them it is refused in all', async ({ page }) => {
  await switchOn(page)
  const other = await page.context().newPage()
  await other.goto('/#calls')
  await expect.poll(() => other.evaluate(() => document.querySelector('audio[data-softphone]') !== null)).toBe(true)
  await openBuyerLine(page)
  await play(page, 'ring', { line: 'echat:1' })
  await expect(callDialog(other)).toBeVisible()
  await callDialog(page).getByRole('button', { name: 'Відхилити' }).click()
  await expect(callDialog(other)).toBeHidden()
})
