/*
 * Gives the picture script its entries for the waybill screens: a key that names the picture, the
 * address and account to open it with, and steps that bring the opened page to the wanted state.
 * Steps that need an order first look for one without a waybill, and openOrderThat throws when the
 * data holds none.
 */
import { openOrderThat, send } from '../shotSteps.mjs'

/**
 * The query's ttn=no already narrows the list at the service; this looks at the returned rows,
 * where shop_id must be the number 1.
 */
const waits = ({ ttn, is_canceled, shop_id }) => !ttn && !is_canceled && shop_id === 1
const at = { address: '/#orders/all', account: 'owner@demo.test' }

/** The form behind this button of the card of an order that waits for this carrier. */
const form = (marketplace, carrier, button) => async (page) => {
  await openOrderThat(
    page,
    `marketplace=${marketplace}&ttn=no`,
    (order) => waits(order) && order.delivery_provider === carrier,
  )
  await page.getByRole('button', { name: button }).first().click()
  await page.getByRole('dialog').last().waitFor()
}

export default [
  { key: 'waybill-np', ...at, steps: form('prom', 'Нова Пошта', 'або виписати вручну') },
  {
    key: 'waybill-rozetka',
    ...at,
    steps: form('rozetka', 'Магазини Rozetka', 'Створити ТТН ROZETKA Delivery'),
  },
  { key: 'waybill-meest', ...at, steps: form('prom', 'Meest ПОШТА', 'Створити ТТН Meest') },
  { key: 'waybill-meest-rozetka', ...at, steps: form('rozetka', 'Meest ПОШТА', 'Створити ТТН Meest') },
  {
    key: 'waybill-ukrposhta',
    ...at,
    steps: async (page) => {
      await openOrderThat(page, 'ttn=no', (order) => waits(order) && order.delivery_provider === 'Укрпошта')
      // No dialog is opened here: the button is only brought into view.
      await page.getByRole('button', { name: 'Виписати ТТН Укрпошта' }).scrollIntoViewIfNeeded()
    },
  },
  {
    key: 'waybills-today',
    ...at,
    steps: async (page) => {
      await send(page, 'open-ttn-today')
      await page.getByText(/^Обрано: /).waitFor()
    },
  },
  {
    key: 'waybill-sender',
    ...at,
    steps: async (page) => {
      await send(page, 'open-shops', { shopId: 1, focus: 'np' })
      await page.getByRole('button', { name: /Відправник, місто, відділення/ }).click()
      await page.getByRole('region', { name: 'Крок 4' }).waitFor()
    },
  },
]
