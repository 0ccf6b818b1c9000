// Draws a sample of each poster style as the service would: `npx tsx scripts/media/posterExamples.mjs`.
import { POSTER_STYLES } from '../../service/ads/jobRoutes.ts'
import { drawAdPicture } from '../../service/ads/pictures.ts'
import { drawPicture } from '../../service/demo/pictures.ts'
import { save } from './drawing.mjs'

/**
 * Name, price, shape and colour of the sample product, by style key. A style in `POSTER_STYLES`
 * without an entry here stops the script, because there is nothing to unpack.
 */
const GOODS = {
  minimal: ['Заварник скляний з фільтром', 459, 'teapot', 28],
  adcreative: ['Павербанк зі швидкою зарядкою', 1249, 'battery', 215],
  dark: ['Навушники з шумозаглушенням', 1799, 'headphones', 250],
  street: ['Міський рюкзак на щодень', 1190, 'backpack', 'graphite'],
  typography: ['Свічка соєва «Лаванда»', 279, 'candle', 270],
}

for (const { key, swatch } of POSTER_STYLES) {
  const [name, price, shape, hue] = GOODS[key]
  // Gives the drawing a fixed size in pixels. A string pattern replaces the first match alone, so
  // any nested `<svg` stays as it is.
  const photo = Buffer.from(drawPicture(shape, hue).replace('<svg ', '<svg width="900" height="900" '))
  const recipe = { name, price, old_price: null, image: '', colors: swatch, size: '4x5' }
  save(`public/poster-examples/${key}.jpg`, await drawAdPicture(recipe, photo, 0.4))
}
