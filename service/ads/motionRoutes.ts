/*
 * Serves the ordering of motion videos for an ad project: the choices on offer, a prefilled brief,
 * the angles and the order itself. The steps share one `motionBrief` row per project, into which
 * each of them merges its part. An order does not read that row: it takes brief and angle from the
 * request, derives one story and queues a job for each video. Steering words of the project alter
 * the outcome: `novoice` changes the clip, `noai` skips the AI call for angles.
 */
import type { BriefState, MotionBrief, MotionOptions } from '@/ads/generation'
import { askAi, tryAi } from '../core/ai'
import { field, fieldsOf, type Input } from '../core/fields'
import { hasWord, playedAnswer } from '../core/played'
import { type RouteCall, refuse } from '../core/route'
import type { AdProduct } from './adProducts'
import { adsRoute, askedChoice, askedChoices, askedProduct, askedProject, productToAdvertise } from './adsRoute'
import { clip } from './creativeFiles'
import { jobsOfToday, queueJob, steeringOf } from './jobFacts'
import { anglesFor, prefillBrief, researchOf, storyOf, templatesFor } from './playedStories'

/**
 * Declaration merging adds this table to the shared `Facts` type; it has no effect at run time.
 */
declare module '../core/facts' {
  interface Facts {
    /** By the project's id. */
    motionBrief: BriefState & { id: number }
  }
}

const VOICES = [
  { key: 'brand', label: 'Фірмовий', gender: 'm' },
  { key: 'andriy', label: 'Андрій', gender: 'm' },
  { key: 'anton', label: 'Антон', gender: 'm' },
  { key: 'danylo', label: 'Данило', gender: 'm' },
  { key: 'alex', label: 'Олекса', gender: 'm' },
  { key: 'anna', label: 'Анна', gender: 'f' },
  { key: 'mariya', label: 'Марія', gender: 'f' },
  { key: 'vira', label: 'Віра', gender: 'f' },
  { key: 'yaroslava', label: 'Ярослава', gender: 'f' },
]
/** Each has a clip of its name. */
const STYLES = [
  { key: 'neon', label: 'Неон' },
  { key: 'pop', label: 'Поп' },
  { key: 'soft', label: 'Мʼякий' },
  { key: 'studio', label: 'Студія' },
  { key: 'eco', label: 'Еко' },
]
const LIVE_A_DAY = 2

const PROJECT = { project_id: field.id() }
const BRIEF = field.object({
  ...fieldsOf(
    ['buyer', 'address', 'situation', 'pain', 'proof', 'offer', 'mood', 'format', 'must_say', 'must_avoid'],
    field.text(200).default(''),
  ),
  benefit: field.filled(200, 'Вкажіть головну вигоду'),
  brand_ok: field.flag().default(false),
  ai_suggested: field.list(field.text(40), 20).default([]),
})
const ANGLE = field.object({
  ...fieldsOf(['id', 'kind_label', 'title', 'hook_screen', 'template_label'], field.text(300)),
  kind: field.oneOf(['pain', 'desire', 'objection']),
  beats: field.list(field.object(fieldsOf(['t', 'text'], field.text(300))), 12),
})
const ORDER = {
  ...PROJECT,
  voice: field.filled(40),
  template: field.text(40).default('auto'),
  styles: field.list(field.text(40), 4).default([]),
  wishes: field.object(fieldsOf(['show', 'pain', 'offer', 'audience'], field.text(160).optional())).default({}),
  client_brief: BRIEF.optional(),
  angle: ANGLE.optional(),
}
type OrderCall = RouteCall<Input<typeof ORDER>>

/**
 * The merge is shallow: keys missing from `change` keep their saved value, while a key present
 * with `undefined` still overwrites. That is how an order with a brief but no angle drops the
 * earlier `angle_id`.
 */
const keepBrief = ({ store }: RouteCall, id: number, change: BriefState) =>
  store.motionBrief.put({ ...store.motionBrief.get(id), ...change, id })

/** One video for each style; any other template makes one. */
function videosOf({ store, body, now }: OrderCall, product: AdProduct) {
  // An angle settles the video by itself: the template and styles of the request are not
  // consulted.
  if (body.angle) return [{ key: 'soft', label: body.angle.template_label }]
  // Unavailable templates are removed before the lookup, so `price_shock` is no valid choice for a
  // product without an old price.
  const { key, label } = askedChoice(
    templatesFor(product).filter(({ available }) => available),
    body.template,
  )
  // Jobs carry the template's label and not its key, so the label is what identifies earlier ones.
  // With two alike already there, a further live order is refused with 429.
  const alike = jobsOfToday(store, now, true).filter(({ labels }) => labels.template_label === label)
  if (key === 'live' && alike.length >= LIVE_A_DAY) refuse(429, `Живе відео — до ${LIVE_A_DAY} на добу`)
  if (key !== 'kit') return [{ key: 'studio', label }]
  // Without a choice of styles the first three are made: neon, pop and soft.
  const styles = body.styles.length > 0 ? askedChoices(STYLES, body.styles) : STYLES.slice(0, 3)
  return styles.map((style) => ({ key: style.key, label: `Моушн «${style.label}»` }))
}

function orderVideos(call: OrderCall) {
  const { store, body, now } = call
  const { project_id, wishes, client_brief, angle } = body
  const product = productToAdvertise(call, project_id)
  const voice = askedChoice(VOICES, body.voice)
  // Used only when the request has no full brief. The wishes go by other names than the brief's
  // fields: the `offer` wish is free text and lands in `must_say`, because `offer` in a brief is a
  // key such as `cod`.
  const wished: Partial<MotionBrief> = {
    buyer: wishes.audience,
    pain: wishes.pain,
    proof: wishes.show,
    must_say: wishes.offer,
  }
  const story = storyOf(product, client_brief ?? wished, angle)
  const fallback = hasWord('novoice', steeringOf(store, project_id))
  if (client_brief) keepBrief(call, project_id, { brief: client_brief, angle_id: angle?.id })
  // All jobs of one order share the same story and differ only in label and clip. In fallback the
  // clip is `plain` for each of them, while the title still names the style.
  const jobs = videosOf(call, product).map(({ key, label }) => {
    const output = { title: `${label} · ${voice.label}`, clip: fallback ? 'plain' : key }
    const { url, thumb_url } = clip(output.clip)
    const labels = { template_label: label, voice_label: voice.label, angle: angle && { title: angle.title } }
    const result = { ...story, video_url: url, thumb_url, fallback }
    return queueJob(store, { kind: 'motion', project_id, lasts_ms: 60_000, labels, outputs: [output], result }, now)
  })
  return { jobs: jobs.map(({ id }) => ({ id })) }
}

export default [
  adsRoute('GET /api/adshub/creatives/motion/options', { query: PROJECT }, (call): MotionOptions => {
    const product = askedProduct(call, askedProject(call, call.query.project_id))
    // `brief` is research derived afresh from the card; `client_brief` is what was saved for the
    // project.
    return {
      templates: templatesFor(product),
      voices: VOICES,
      price: product.price,
      old_price: product.old_price,
      brief: researchOf(product),
      client_brief: call.store.motionBrief.get(call.query.project_id),
    }
  }),

  adsRoute('GET /api/adshub/creatives/motion/styles', {}, () => ({
    styles: STYLES.map((style) => ({ ...style, example: clip(style.key).url })),
  })),

  adsRoute('POST /api/adshub/creatives/motion', { body: ORDER }, orderVideos),

  adsRoute('POST /api/adshub/creatives/motion/brief/prefill', { body: PROJECT }, (call) => {
    const { store, body, at } = call
    const product = productToAdvertise(call, body.project_id)
    const steering = steeringOf(store, body.project_id)
    const filled = askAi(store, { feature: 'ads_brief', prompt: `${product.name} ${steering}` }, at, () =>
      prefillBrief(product),
    )
    // A prefilled state carries empty `angles` and a null `angle_id`, so saving it discards the
    // angles kept for an earlier brief.
    keepBrief(call, body.project_id, filled)
    return playedAnswer(filled, steering)
  }),

  adsRoute(
    'POST /api/adshub/creatives/motion/angles',
    { body: { ...PROJECT, brief: BRIEF, exclude: field.list(field.text(300), 30).default([]) } },
    (call) => {
      const { project_id, brief, exclude } = call.body
      // The angles are worked out before AI is asked, so the reply has them even if the call is
      // skipped or yields null; only `used_ai` tells the difference.
      const angles = anglesFor(productToAdvertise(call, project_id), brief, exclude)
      const steering = steeringOf(call.store, project_id)
      const asked = { feature: 'ads_angles', prompt: `${brief.benefit} ${steering}` }
      const used_ai = !hasWord('noai', steering) && tryAi(call.store, asked, call.at, () => angles) !== null
      // New angles void the earlier choice, hence the explicit null.
      keepBrief(call, project_id, { brief, angles, angle_id: null })
      return playedAnswer({ angles, used_ai }, steering)
    },
  ),
]
