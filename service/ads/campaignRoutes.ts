import { AD_TEXT_KINDS, CALC_FIELDS, filledTexts, type WrittenTexts } from '@/ads/campaign'
import { maySeeCosts, mayUseShop } from '@/core/access'
import { tryAi } from '../core/ai'
import { kyivDay } from '../core/days'
import { field, fieldsOf, type Input } from '../core/fields'
import { rounded } from '../core/money'
import { hasWord, playedAnswer } from '../core/played'
import { type RouteCall, refuse } from '../core/route'
import { isLandingOpen } from './adFacts'
import { adsRoute, askedProduct, askedProject, productToAdvertise } from './adsRoute'
import { adTextIssues, shortName, writeAdTexts } from './adTexts'
import { adSetsOf, type CampaignFacts, replaceAdSets, setSpend } from './campaignFacts'
import { campaignPackage } from './campaignPackage'
import { campaignRecord, shownCampaigns } from './campaignViews'
import { calculate, shownCalc } from './economics'
import { steeringOf } from './jobFacts'

const PROJECT = { project_id: field.id() }
const CALC = fieldsOf(CALC_FIELDS, field.text(30).optional())
const TEXTS = field.object(fieldsOf(AD_TEXT_KINDS, field.list(field.text(2_000), 5).default([])))
const BUDGET = field.number(0.01, 1_000_000)
const CAMPAIGN = {
  ...PROJECT,
  creative_ids: field.list(field.id(), 50).min(1, 'Оберіть хоча б один креатив'),
  texts: TEXTS,
  currency: field.oneOf(['USD', 'UAH']),
  per_creative_daily: BUDGET,
  calc: field.object(CALC).default({}),
  name: field.text(120).default(''),
}
const AD_SET_CHANGE = {
  status: field.oneOf(['active', 'paused']).optional(),
  slot: field.oneOf(['scale']).optional(),
  daily_budget: BUDGET.optional(),
}

function askedCampaign({ store, user }: RouteCall, id: unknown): CampaignFacts {
  const campaign = store.adCampaign.get(Number(id))
  return campaign && mayUseShop(user, campaign.shop_id) ? campaign : refuse(404, 'Кампанію не знайдено')
}
function askedDraft(call: RouteCall): CampaignFacts {
  const campaign = askedCampaign(call, call.params.id)
  return campaign.status === 'draft' ? campaign : refuse(409, 'Кампанію вже запущено — змінювати можна лише чернетку')
}
function askedAdSet(call: RouteCall) {
  const set = call.store.adSet.get(Number(call.params.id)) ?? refuse(404, 'Групу оголошень не знайдено')
  if (askedCampaign(call, set.campaign_id).status === 'draft') refuse(409, 'Спершу запустіть кампанію')
  return set
}

function advertised(call: RouteCall, projectId: number) {
  const project = askedProject(call, projectId)
  const product = productToAdvertise(call, projectId)
  if (!isLandingOpen(call.store.landing.get(project.id))) refuse(400, 'Спершу опублікуйте лендинг цього товару')
  return { project, product }
}

/** Who is not shown a draft's typed cost cannot send it back: it stays. */
function typedFigures({ store, user, body }: RouteCall<Input<typeof CAMPAIGN>>, id: number) {
  const known = store.adCampaign.get(id)?.calc
  const keepsCost = !maySeeCosts(user) && known?.cost_source === 'manual'
  return keepsCost ? { ...body.calc, cost_uah: String(known.cost_uah) } : body.calc
}

function saveDraft(call: RouteCall<Input<typeof CAMPAIGN>>, id: number) {
  const { store, body, now } = call
  const { project, product } = advertised(call, body.project_id)
  const { texts, currency } = body
  const issues = adTextIssues(texts)
  if (issues.some(({ severity }) => severity === 'block'))
    refuse(400, { message: 'Виправте заборонені формулювання в текстах', issues })
  if (!filledTexts(texts.primary).length || !filledTexts(texts.headlines).length)
    refuse(400, 'Потрібен хоча б один основний текст і заголовок')
  const creativeIds = [...new Set(body.creative_ids)]
  if (creativeIds.some((creative) => store.creative.get(creative)?.archived !== false))
    refuse(400, 'Одного з креативів уже немає або він в архіві')
  const campaign = store.adCampaign.put({
    id,
    texts,
    currency,
    project_id: project.id,
    shop_id: project.shop_id,
    product_name: product.name,
    name: body.name || `${shortName(product).split(' ')[0]} ${String(id).padStart(3, '0')}`,
    status: 'draft',
    per_creative_daily: rounded(body.per_creative_daily),
    calc: calculate(store, product, typedFigures(call, id), now),
    launched_at: null,
  })
  replaceAdSets(store, campaign, creativeIds)
  return campaignRecord(call, campaign)
}

export default [
  adsRoute('GET /api/adshub/campaigns', {}, (call) => ({
    items: shownCampaigns(call)
      .filter(({ status }) => status !== 'archived')
      .map((one) => campaignRecord(call, one)),
    updated_at: call.at,
  })),
  adsRoute('POST /api/adshub/campaigns', { body: CAMPAIGN }, (call) => saveDraft(call, call.store.adCampaign.nextId())),
  adsRoute('PUT /api/adshub/campaigns/:id', { body: CAMPAIGN }, (call) => saveDraft(call, askedDraft(call).id)),

  adsRoute(
    'PATCH /api/adshub/campaigns/:id',
    { body: { status: field.oneOf(['live', 'paused', 'archived']) } },
    (call) => {
      const campaign = askedCampaign(call, call.params.id)
      const { status } = call.body
      if (campaign.status === 'draft' && status !== 'live') refuse(409, 'Спершу запустіть кампанію')
      if (campaign.status === 'draft') advertised(call, campaign.project_id)
      call.store.adCampaign.put({ ...campaign, status, launched_at: campaign.launched_at ?? call.at })
    },
  ),

  adsRoute('DELETE /api/adshub/campaigns/:id', {}, (call) => {
    const draft = askedDraft(call)
    for (const { id } of adSetsOf(call.store, draft)) call.store.adSet.remove(id)
    call.store.adCampaign.remove(draft.id)
  }),

  adsRoute('GET /api/adshub/campaigns/:id/export.zip', {}, (call) =>
    campaignPackage(call.store, campaignRecord(call, askedCampaign(call, call.params.id))),
  ),

  adsRoute('PATCH /api/adshub/campaigns/items/:id', { body: AD_SET_CHANGE }, (call) => {
    const set = askedAdSet(call)
    const budget_changed_at = call.body.daily_budget ? call.at : set.budget_changed_at
    call.store.adSet.put({ ...set, ...call.body, budget_changed_at })
  }),

  adsRoute('POST /api/adshub/campaigns/items/:id/spend', { body: { amount: field.number(0, 10_000_000) } }, (call) =>
    setSpend(call.store, askedAdSet(call), kyivDay(call.now), call.body.amount),
  ),

  adsRoute('POST /api/adshub/calc', { body: { ...PROJECT, ...CALC } }, (call) => {
    const product = askedProduct(call, askedProject(call, call.body.project_id))
    return shownCalc(call.user, calculate(call.store, product, call.body, call.now))
  }),

  adsRoute('POST /api/adshub/campaigns/texts', { body: PROJECT }, (call) => {
    const { store, body, at } = call
    const product = askedProduct(call, askedProject(call, body.project_id))
    const steering = steeringOf(store, body.project_id)
    const asked = { feature: 'ads_texts', prompt: `${product.name} ${steering}` }
    const written = hasWord('noai', steering) ? null : tryAi(store, asked, at, () => writeAdTexts(product))
    const texts = written ?? writeAdTexts(product)
    const answer: WrittenTexts = { texts, issues: adTextIssues(texts), ai: { used_ai: written !== null } }
    return playedAnswer(answer, steering)
  }),

  adsRoute('POST /api/adshub/campaigns/texts/check', { body: { ...PROJECT, texts: TEXTS } }, ({ body }) => ({
    issues: adTextIssues(body.texts),
  })),
]
