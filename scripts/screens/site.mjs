/** Pictures below the fold come only when they are near. */
const loadPictures = (page) =>
  page.evaluate(() => {
    for (const picture of document.images) picture.loading = 'eager'
  })
const whole = (key, address) => ({ key, address, whole: true, steps: loadPictures })

export default [
  whole('landing', '/'),
  {
    key: 'landing-integrations',
    address: '/',
    steps: (page) => page.getByRole('button', { name: /Усі \d+ інтеграцій/ }).click(),
  },
  { key: 'landing-offer', address: '/#offer' },
  whole('site-modules', '/mozhlyvosti'),
  whole('site-module', '/mozhlyvosti/sklad'),
  whole('site-segments', '/dlya-kogo'),
  whole('site-segment', '/dlya-kogo/kilka-fop'),
  whole('site-guide', '/integrations/vchasno-kasa'),
  whole('site-compare', '/compare/keycrm'),
  whole('site-blog', '/blog'),
  whole('site-docs', '/integration'),
  whole('site-privacy', '/privacy'),
  whole('static-page', '/crm-dlya-prom/'),
  whole('static-module', '/mozhlyvosti/sklad/'),
  whole('static-blog', '/blog/'),
  whole('static-deletion', '/data-deletion/?code=demo-completed'),
  whole('static-api', '/api/'),
  { key: 'site-gallery', address: '/experimental' },
  whole('site-integrations', '/integrations'),
  whole('site-integration', '/integrations/prom'),
  { key: 'site-changelog', address: '/changelog' },
]
