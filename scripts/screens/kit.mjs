/** Each section of the gallery is a bundle of its own. */
const section = (key) => ({
  key: `kit-${key}`,
  address: `/kit.html?only=${key}`,
  whole: true,
  // Waiting for a second-level heading shows that the section has been drawn, since its bundle
  // arrives after the page itself.
  steps: (page) => page.getByRole('heading', { level: 2 }).first().waitFor(),
})

export default [
  {
    key: 'kit',
    address: '/kit.html',
    whole: true,
    steps: (page) => page.getByText('GlassRangeCalendar').waitFor(),
  },
  { key: 'kit-modal', address: '/kit.html?only=overlays', steps: (page) => page.getByText('Картка').click() },
  {
    key: 'kit-menu',
    address: '/kit.html?only=buttons',
    // Without exact, the title would also match longer ones that contain it.
    steps: (page) => page.getByTitle('Ще', { exact: true }).first().click(),
  },
  section('lists'),
  section('forms'),
  {
    key: 'kit-form-dialog',
    address: '/kit.html?only=forms',
    steps: async (page) => {
      await page.getByRole('button', { name: 'Прихід товару' }).click()
      // The form is saved with nothing typed, and the wait below holds until its message about the
      // missing name appears.
      await page.getByRole('button', { name: 'Зберегти' }).click()
      await page.getByText('Вкажіть назву').waitFor()
    },
  },
  section('choices'),
  section('dates'),
  section('brands'),
  {
    key: 'kit-period',
    address: '/kit.html?only=dates',
    // Several elements may carry this title; the last in the document is taken.
    steps: (page) => page.getByTitle('Свій діапазон дат').last().click(),
  },
  {
    key: 'kit-labels',
    address: '/kit.html?only=brands',
    steps: (page) => page.getByRole('button', { name: 'Друк штрих-коду' }).click(),
  },
  section('service'),
]
