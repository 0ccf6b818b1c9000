export default [
  {
    key: 'palette',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: (page) => page.getByRole('button', { name: 'Пошук і дії' }).click(),
  },
  {
    key: 'drawer',
    address: '/#orders',
    account: 'owner@demo.test',
    steps: async (page) => {
      const menu = page.getByRole('button', { name: 'Меню', exact: true })
      if (await menu.isVisible()) await menu.click()
    },
  },
  { key: 'settings', address: '/#settings', account: 'owner@demo.test' },
  { key: 'stock-mode', address: '/#orders', account: 'mode@demo.test' },
  { key: 'sign-in', address: '/login' },
  {
    key: 'sign-in-refused',
    address: '/login',
    steps: async (page) => {
      await page.getByLabel('Email').fill('owner@demo.test')
      await page.getByPlaceholder('Пароль').fill('wrong')
      await page.getByRole('button', { name: 'Увійти' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  {
    key: 'sign-in-code',
    address: '/login',
    steps: async (page) => {
      await page.getByLabel('Email').fill('twofactor@demo.test')
      await page.getByPlaceholder('Пароль').fill('kordyx-demo')
      await page.getByRole('button', { name: 'Увійти' }).click()
      await page.getByLabel('Код підтвердження').waitFor()
    },
  },
  { key: 'sign-up', address: '/?auth=clerk&mode=register', whole: true },
  {
    key: 'sign-up-account',
    address: '/?auth=clerk&mode=register',
    whole: true,
    steps: async (page) => {
      await page.getByLabel('Імʼя та прізвище').fill('Олена Ковальчук')
      await page.getByLabel('Телефон').fill('+380 67 123 45 68')
      await page.getByRole('radio').first().check()
      await page.getByRole('button', { name: 'Далі' }).click()
    },
  },
]
