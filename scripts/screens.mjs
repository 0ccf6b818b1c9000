/**
 * Screens that `npm run shots` knows: one line each, grouped by subsystem.
 * key, address, account (its e-mail; none = signed out), and optionally `steps` that open what is to be seen and
 * `whole` for the whole page instead of the window.
 */
export const SCREENS = [
  // kit
  { key: 'kit', address: '/kit.html', whole: true },
  { key: 'kit-modal', address: '/kit.html?only=overlays', steps: (page) => page.getByText('Картка').click() },
  { key: 'kit-menu', address: '/kit.html?only=buttons', steps: (page) => page.getByTitle('Ще').first().click() },
  // shell
  { key: 'sign-in', address: '/' },
  // orders
  { key: 'orders', address: '/#orders', account: 'owner@demo.test' },
]
