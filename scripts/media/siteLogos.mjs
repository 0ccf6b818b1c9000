// node scripts/media/siteLogos.mjs: the public site's square logos, from our marks in public/brands/.
import { readFileSync } from 'node:fs'
import { launchBrowser, save, saveDrawing } from './drawing.mjs'

/**
 * The ground's path is the very text that `logoOf` looks for in a mark, so the two have to be
 * changed together.
 */
const tile = (ground, content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><path fill="${ground}" d="M0 0h48v48H0z"/>${content}</svg>`
/**
 * Round caps let a segment as short as `h.1` show as a dot as wide as the stroke, which is how the
 * wheels of the `opencart` cart are drawn.
 */
const lines = (d, colour = '#fff', width = 4.5) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** Services of which the workspace has no mark. */
const DRAWN = {
  opencart: tile('#23a8e0', lines('M9 14c3 6 6 6 12 6h18l-7 9H19') + lines('M20 36h.1M30 36h.1', '#fff', 5.5)),
  tilda: tile('#fa8669', lines('M13 19c4-6 8-4 11-2s7 4 11-2M24 23v13', '#15140f')),
  api: tile('#6d5ef0', lines('m16 17-7 7 7 7M32 17l7 7-7 7M26.5 14l-5 20', '#fff', 3.6)),
  claude: tile('#d97757', lines('M24 10v28M10 24h28M14 14l20 20M34 14 14 34', '#fff', 3.6)),
  allo: tile('#e31837', lines('m13 36 11-24 11 24M17 29h14')),
  ria: tile('#256799', lines('M16 36V12h9a7 7 0 0 1 0 14h-9m9 0 8 10')),
  privatbank: tile('#6aae2c', lines('M14 35V13h20v22')),
  wayforpay: tile('#2b3a8c', lines('m10 15 7 19 7-15 7 15 7-19')),
  ringostat: tile('#1fa67a', lines('M12 21v6M20 13v22M28 17v14M36 22v4')),
}

/** A mark without a ground of its own stands on a white plate. */
function logoOf(mark) {
  // A drawing from the table wins, and no file is read for it.
  if (DRAWN[mark]) return DRAWN[mark]
  const svg = readFileSync(`public/brands/${mark}.svg`, 'utf8').trim()
  // Compares text, not shapes: a mark whose ground is written in another way gets the plate as
  // well. On the plate the mark is 32 wide with 8 left on each side, which fills the 48.
  return svg.includes('M0 0h48v48H0z')
    ? svg
    : tile('#fff', svg.replace('<svg ', '<svg x="8" y="8" width="32" height="32" '))
}

const APP =
  'prom.png rozetka.png epicentr.png kasta.png olx.png woocommerce.png meest.png rozetka-delivery.png checkbox.png monobank.png novapay.png liqpay.png telegram.png instagram.png viber.png turbosms.png binotel.png ukrposhta.png vchasno-kasa.png vchasno-edo.png opencart.svg magento.svg tilda.svg horoshop.svg api.svg sms-fly.svg novaposhta.png viber-echat.png whatsapp-echat.svg tiktok-echat.svg streamtele.png claude.png allo.png ria.svg privatbank.png wayforpay.png ringostat.png'
const OFFICIAL = 'prom.svg rozetka.svg epicentr.webp nova-poshta.svg monobank.png telegram.svg woocommerce.webp'
/**
 * From the name in the lists above to the name of the mark's file, where the two differ.
 */
const OTHER_NAMES = { novaposhta: 'nova-poshta', 'vchasno-edo': 'vchasno' }

const browser = await launchBrowser()
const page = await browser.newPage()
for (const [folder, files] of Object.entries({ app: APP, official: OFFICIAL }))
  for (const file of files.split(' ')) {
    // Drops the extension and a closing `-echat`: `viber-echat.png` gives `viber` and shares its
    // mark. Other endings stay, so `rozetka-delivery.png` needs a mark of its own.
    const name = file.replace(/(-echat)?\.\w+$/, '')
    // `novaposhta` is read as `nova-poshta`; a name without an entry is used unchanged.
    const logo = logoOf(OTHER_NAMES[name] ?? name)
    const place = `public/brands/${folder}/${file}`
    // The extension in the list decides the form: an SVG is written out as text, anything else is
    // drawn in the browser.
    if (file.endsWith('.svg')) save(place, `${logo}\n`)
    else await saveDrawing(page, place, logo, 112)
  }
await browser.close()
