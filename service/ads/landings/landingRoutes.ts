/*
 * Serves the editor of a landing: the template catalogue, the current state, saving a draft,
 * generating texts and publishing. The landing routes start with askedLanding, which finds the
 * project and landing and settles on a working draft. Saving and generating write draft_config
 * alone, so the published page does not change until publishing copies the draft into config.
 * Forbidden phrases are reported as warnings along the way and refused at publication.
 */
import { z } from 'zod'
import { BRAND_LIMIT, type LandingConfig, type LandingState, MOST_PHOTOS, MOST_SECTIONS } from '@/ads/landingConfig'
import { askAi } from '../../core/ai'
import { field } from '../../core/fields'
import { hasWord, playedAnswer } from '../../core/played'
import { type RouteCall, refuse } from '../../core/route'
import { adSettingsOf, draftUrl, landingUrl, productOfProject, verdictOf } from '../adFacts'
import { adsRoute, askedProduct, askedProject } from '../adsRoute'
import { isColor, isPhotoAddress } from '../landing_page/html'
import { landingIssues } from './landingIssues'
import { SCHEMA, TEMPLATES } from './templates'
import { blankLanding, writeLanding } from './writeLanding'

/**
 * Required in a saved config, optional when generating, where leaving it out keeps the template of
 * the draft.
 */
const TEMPLATE = field.oneOf(
  TEMPLATES.map(({ key }) => key),
  'Такого шаблону немає',
)
/**
 * Type and tone are held to the schema, while variant and the shape of content are not: `images:
 * 7` is saved as it is, so the code that draws a block has to cope with any JSON.
 */
const SECTION = z.object({
  id: field.filled(40),
  type: field.oneOf(Object.keys(SCHEMA.section_types), 'Такого блоку немає'),
  variant: field.text(40),
  enabled: field.flag(),
  tone: field.oneOf(SCHEMA.tones).nullable(),
  content: field.record(field.json(20_000), 20).default({}),
})
/**
 * The defaults fill whatever is left out, and the result replaces the draft as a whole: a body
 * with only a template saves an empty brand, no photos and no sections.
 */
const CONFIG = z.object({
  template: TEMPLATE,
  theme: z
    .object({
      accent: field.text(7).refine(isColor, 'Колір — у форматі #RRGGBB').nullable(),
      font_pair: field.text(40).nullable(),
      radius: field.whole(0, 40).nullable(),
      button: field.oneOf(['fill', 'outline']).nullable(),
    })
    .partial()
    .default({}),
  brand: field.exact(BRAND_LIMIT).default(''),
  photos: field.list(field.text(4_000).refine(isPhotoAddress, 'Некоректна адреса фото'), MOST_PHOTOS).default([]),
  sections: field.list(SECTION, MOST_SECTIONS).default([]),
})

function askedLanding(call: RouteCall) {
  const { store, now, params } = call
  const project = askedProject(call, params.id)
  const landing = store.landing.get(project.id) ?? refuse(404, 'Лендинг не знайдено')
  const product = productOfProject(store, project, now)
  const moderation = verdictOf(project, product) ?? null
  // A landing whose draft was never saved gets a blank one, made for this call and not stored.
  const draft = landing.draft_config ?? blankLanding(product, landing.template)
  // A function of the config, because the save and generate routes must judge the config they have
  // just stored, not the older `draft` read here.
  const checked = (config: LandingConfig) => ({
    // Without a host: the frame must be of the editor's own origin, also behind a proxy.
    preview_url: draftUrl('', landing),
    moderation,
    moderation_warnings: landingIssues(config),
  })
  return { project, landing, product, moderation, draft, checked }
}

const LANDING = '/api/ads/projects/:id/landing'

export default [
  adsRoute('GET /api/ads/templates', {}, () => ({
    items: TEMPLATES.map(({ key, name, description, niches, theme }) => ({ key, name, description, niches, theme })),
    schema: SCHEMA,
  })),

  adsRoute(`GET ${LANDING}`, {}, (call): LandingState => {
    const { project, landing, draft, checked } = askedLanding(call)
    const { name, price, old_price } = askedProduct(call, project)
    // draft_saved tells a stored draft from the blank made above. The warnings concern the draft,
    // even when another config is published.
    return {
      product: { name, price, old_price },
      settings: adSettingsOf(call.store),
      public_url: landing.published_at && landingUrl(call.origin, landing),
      published_at: landing.published_at,
      draft_config: draft,
      config: landing.config,
      draft_saved: landing.draft_config !== null,
      ...checked(draft),
    }
  }),

  adsRoute(`PUT ${LANDING}/draft`, { body: { config: CONFIG }, maxMb: 1 }, (call) => {
    const { landing, checked } = askedLanding(call)
    const { config } = call.body
    call.store.landing.put({ ...landing, draft_config: config })
    return checked(config)
  }),

  adsRoute(`POST ${LANDING}/generate`, { body: { template: TEMPLATE.optional() } }, (call) => {
    const { store, body, at } = call
    const { project, landing, draft, checked } = askedLanding(call)
    const product = askedProduct(call, project)
    // Both branches below share this: askAi receives it uncalled, the other calls it at once.
    const write = () => writeLanding(product, draft, body.template)
    // The word "noai" in the brand leaves askAi out, and the answer then says used_ai: false.
    const used_ai = !hasWord('noai', draft.brand)
    const prompt = `${draft.brand} ${product.name} ${product.description}`
    const draft_config = used_ai ? askAi(store, { feature: 'ads_landing', prompt }, at, write) : write()
    store.landing.put({ ...landing, draft_config })
    return playedAnswer({ draft_config, ai: { used_ai }, ...checked(draft_config) }, draft.brand)
  }),

  adsRoute(`POST ${LANDING}/publish`, {}, (call) => {
    const { project, landing, moderation, draft } = askedLanding(call)
    askedProduct(call, project)
    // The refusals go from what the seller cannot mend in the editor, the moderator's switch and a
    // prohibited product, to what he can: the wording and the missing form.
    if (landing.disabled_by_admin) refuse(403, 'Лендинг вимкнено модератором — напишіть у підтримку')
    if (moderation?.verdict === 'prohibited')
      refuse(400, {
        message: `Цей товар заборонено рекламувати: ${moderation.category || moderation.reason}`,
        moderation,
      })
    const issues = landingIssues(draft)
    // Issues of another severity do not stop publication.
    if (issues.some(({ severity }) => severity === 'block'))
      refuse(400, { message: 'У текстах є заборонені формулювання — виправте їх', moderation, issues })
    // A hidden form does not count. A blank draft has no sections, so it is refused here until
    // blocks are generated or saved.
    if (!draft.sections?.some(({ type, enabled }) => enabled && type === 'order_form'))
      refuse(400, 'На сторінці немає форми замовлення — додайте або покажіть цей блок')
    // Copies the draft over the published config, moves the landing to the draft's template and
    // renews published_at, also when the landing was public before.
    call.store.landing.put({ ...landing, template: draft.template, config: draft, published_at: call.at })
    return { published_at: call.at, public_url: landingUrl(call.origin, landing), moderation }
  }),
]
