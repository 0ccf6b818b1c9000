import { type Choice, type CreativeJobList, QUICK_SIZES, QUICK_STYLES } from '@/ads/generation'
import { field } from '../core/fields'
import { refuse } from '../core/route'
import type { AdProduct } from './adProducts'
import { adsRoute, askedChoices, productToAdvertise } from './adsRoute'
import { DAY_LIMITS, jobRecord, jobsOfToday, queueJob } from './jobFacts'
import type { PictureRecipe } from './pictures'

const POSTER_STYLES = [
  { key: 'minimal', label: 'Мінімалізм', swatch: ['#EDEAE3', '#1B1B1B', '#1B1B1B'] },
  { key: 'adcreative', label: 'Рекламний', swatch: ['#2450F0', '#FFFFFF', '#FFE03A'] },
  { key: 'dark', label: 'Темний', swatch: ['#101318', '#F5F7FA', '#5CE1E6'] },
  { key: 'street', label: 'Вуличний', swatch: ['#FF5A1F', '#111111', '#111111'] },
  { key: 'typography', label: 'Типографіка', swatch: ['#F7E8D0', '#B3261E', '#B3261E'] },
] as const

const KEYS = field.list(field.text(40), 10)
const ORDER = { project_id: field.id(), styles: KEYS.min(1, 'Оберіть стиль'), sizes: KEYS }
const MOST_JOBS = 30

type Style = Choice & { swatch: PictureRecipe['colors'] }

export const recipeOf = (
  { name, price, old_price, image }: AdProduct,
  { swatch }: Style,
  size: string,
): PictureRecipe => ({
  name,
  price,
  old_price,
  image,
  size,
  colors: swatch,
})

const labelsOf = (choices: readonly Choice[]) => choices.map(({ label }) => label).join(', ')

const pictures = (product: AdProduct, styles: readonly Style[], sizes: readonly Choice[]) => ({
  labels: { styles_label: labelsOf(styles), sizes_label: labelsOf(sizes) },
  outputs: styles.flatMap((style) =>
    sizes.map((size) => ({ title: `${style.label} ${size.label}`, recipe: recipeOf(product, style, size.key) })),
  ),
})

export default [
  adsRoute(
    'GET /api/adshub/creatives/jobs',
    {},
    ({ store, now }): CreativeJobList => ({
      items: store.adJob
        .all()
        .toSorted((one, other) => other.id - one.id)
        .slice(0, MOST_JOBS)
        .map((job) => jobRecord(store, job, now)),
      active: store.adJob.where('state', 'waiting').length > 0,
      day_used: jobsOfToday(store, now, false).length,
      day_limit: DAY_LIMITS.simple,
      motion_day_used: jobsOfToday(store, now, true).length,
      motion_day_limit: DAY_LIMITS.motion,
    }),
  ),

  adsRoute(
    'POST /api/adshub/creatives/generate',
    { body: { ...ORDER, video: field.flag().default(false) } },
    (call) => {
      const { store, body, now } = call
      const { project_id } = body
      const product = productToAdvertise(call, project_id)
      const [styles, sizes] = [askedChoices(QUICK_STYLES, body.styles), askedChoices(QUICK_SIZES, body.sizes)]
      if (sizes.length === 0 && !body.video) refuse(400, 'Оберіть формат або відео')
      if (sizes.length > 0)
        queueJob(store, { kind: 'images', project_id, lasts_ms: 5_000, ...pictures(product, styles, sizes) }, now)
      if (!body.video) return
      const styles_label = labelsOf(styles.slice(0, 1))
      const outputs = [{ title: `Відео 15 с · ${styles_label}`, clip: 'plain' }]
      queueJob(store, { kind: 'video', project_id, lasts_ms: 20_000, labels: { styles_label }, outputs }, now)
    },
  ),

  adsRoute('GET /api/adshub/creatives/posters/styles', {}, () => ({
    styles: POSTER_STYLES.map(({ key, label }) => ({ key, label, example: `/poster-examples/${key}.jpg` })),
    sizes: QUICK_SIZES.map(({ key, label }) => ({ key, label })),
  })),

  adsRoute(
    'POST /api/adshub/creatives/posters',
    { body: { ...ORDER, sizes: KEYS.min(1, 'Оберіть формат') } },
    (call) => {
      const { project_id, styles, sizes } = call.body
      const posters = pictures(
        productToAdvertise(call, project_id),
        askedChoices(POSTER_STYLES, styles),
        askedChoices(QUICK_SIZES, sizes),
      )
      queueJob(call.store, { kind: 'poster', project_id, lasts_ms: 60_000, ...posters }, call.now)
    },
  ),
]
