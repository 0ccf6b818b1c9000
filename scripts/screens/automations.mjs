const owner = (key, steps, address = '/#automations') => ({ key, address, account: 'owner@demo.test', steps })
const choose = (page, text) => page.getByText(text, { exact: true }).last().click()
const tune = (page, name) => page.getByRole('listitem', { name }).getByRole('button', { name: 'Налаштувати' }).click()

export default [
  owner('automations', (page) => tune(page, 'Нагадувати забрати посилку')),
  owner('automation-waybill', (page) => tune(page, 'Самі створювати ТТН')),
  owner('automation-rules', (page) => choose(page, 'Мої правила')),
  owner('automation-editor', async (page) => {
    await choose(page, 'Мої правила')
    await page.getByRole('button', { name: /рахунок на 30%/ }).click()
    await page.getByText('підходить').waitFor()
  }),
  owner('automation-log', (page) => choose(page, 'Журнал')),
  owner('alerts', (page) => page.getByText('Тестове повідомлення').first().waitFor(), '/?settings=notify'),
]
