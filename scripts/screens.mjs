/**
 * Screens that `npm run shots` knows: one line each, grouped by subsystem.
 * key, address, account (its e-mail; none = signed out), and optionally `steps` that open what is to be seen and
 * `whole` for the whole page instead of the window.
 */
export const SCREENS = [
  // kit
  { key: 'kit', address: '/kit.html', whole: true },
  { key: 'kit-modal', address: '/kit.html?only=overlays', steps: (page) => page.getByText('Картка').click() },
  {
    key: 'kit-menu',
    address: '/kit.html?only=buttons',
    steps: (page) => page.getByTitle('Ще', { exact: true }).first().click(),
  },
  { key: 'kit-choices', address: '/kit.html?only=choices', whole: true },
  { key: 'kit-dates', address: '/kit.html?only=dates', whole: true },
  { key: 'kit-brands', address: '/kit.html?only=brands', whole: true },
  {
    key: 'kit-period',
    address: '/kit.html?only=dates',
    steps: (page) => page.getByTitle('Свій діапазон дат').last().click(),
  },
  {
    key: 'kit-labels',
    address: '/kit.html?only=brands',
    steps: (page) => page.getByRole('button', { name: 'Друк штрих-коду' }).click(),
  },
  // shell
  { key: 'sign-in', address: '/' },
  // orders
  { key: 'orders', address: '/#orders', account: 'owner@demo.test' },
]
