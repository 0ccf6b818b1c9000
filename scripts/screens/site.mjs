/** Pictures below the fold come only when they are near. */
const loadPictures = (page) =>
  page.evaluate(() => {
    // Reaches the images that are in the document at this moment, and starts their loading without
    // waiting for it to end.
    for (const picture of document.images) picture.loading = 'eager'
  })
/**
 * For pages taken in their full length: the flag goes with the eager loading, since pictures far
 * down would otherwise still be blank.
 */
const whole = (key, address) => ({ key, address, whole: true, steps: loadPictures })

/**
 * No entry names an account. The slash at the end of an address is part of the state: '/terms' and
 * '/terms/' are two entries with different keys, so it must not be tidied away.
 */
export default [
  whole('landing', '/'),
  {
    key: 'landing-integrations',
    address: '/',
    // The number on the button may change, so the pattern accepts any digits there.
    steps: (page) => page.getByRole('button', { name: /Усі \d+ інтеграцій/ }).click(),
  },
  { key: 'landing-offer', address: '/#offer' },
  {
    key: 'landing-menu',
    address: '/',
    async steps(page) {
      const burger = page.getByRole('button', { name: 'Відкрити меню' })
      // Decides the whole course of the steps. The answer comes at once, without waiting, and is
      // kept because opening the menu may change what is visible.
      const isPhone = await burger.isVisible()
      if (isPhone) await burger.click()
      // The submenu opens by a click inside the opened phone menu, and by pointing at it on a wide
      // page; the method is picked by name to fit.
      await page.getByRole('button', { name: 'Ресурси' })[isPhone ? 'click' : 'hover']()
    },
  },
  {
    key: 'landing-contact-failed',
    address: '/#contact',
    async steps(page) {
      // No route is set here, so the alert has to come from the form's own handling of these
      // values, this name among them.
      await page.getByLabel('Імʼя').fill('refused')
      await page.getByLabel('Телефон').fill('0671234567')
      await page.getByRole('button', { name: 'Відправити' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  whole('site-modules', '/mozhlyvosti'),
  whole('site-module', '/mozhlyvosti/sklad'),
  whole('site-segments', '/dlya-kogo'),
  whole('site-segment', '/dlya-kogo/kilka-fop'),
  whole('site-guide', '/integrations/vchasno-kasa'),
  whole('site-compare', '/compare/keycrm'),
  whole('site-blog', '/blog'),
  whole('site-blog-post', '/blog/1'),
  whole('site-compare-missing', '/compare/unknown'),
  whole('site-docs', '/integration'),
  whole('site-privacy', '/privacy'),
  whole('site-terms', '/terms'),
  whole('site-deletion', '/data-deletion'),
  whole('static-page', '/crm-dlya-prom/'),
  whole('static-module', '/mozhlyvosti/sklad/'),
  whole('static-blog', '/blog/'),
  whole('static-deletion', '/data-deletion/?code=demo-completed'),
  whole('static-api', '/api/'),
  whole('static-russian', '/ru/crm-dlya-prom/'),
  whole('static-migration', '/perekhid-z-keycrm/'),
  whole('static-help', '/dopomoga/yak-pidklyuchyty-prom/'),
  whole('static-terms', '/terms/'),
  { key: 'static-missing', address: '/dopomoga/nothing' },
  { key: 'site-gallery', address: '/experimental' },
  whole('site-integrations', '/integrations'),
  whole('site-integration', '/integrations/prom'),
  { key: 'site-changelog', address: '/changelog' },
]
