import type { ModerationItemRecord, ModerationLists } from '@/operator/panelRecords'
import { draftUrl, landingUrl, productOfProject, verdictOf } from '../ads/adFacts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { type Account, audit, keyOf, newestFirst, OPERATOR, openKey, ownersOf } from './operatorFacts'

function itemsOf({ storeOf, now, origin }: RouteCall, owner: Account): ModerationItemRecord[] {
  const store = storeOf(owner.id)
  return store.adProject.all().map((project) => {
    const product = productOfProject(store, project, now)
    const landing = store.landing.get(project.id)
    const { verdict, category, reasons = [] } = verdictOf(project, product) ?? {}
    const published = Boolean(landing?.published_at)
    return {
      id: keyOf(owner.id, project.id),
      product_name: product?.name,
      email: owner.email,
      user_id: owner.id,
      sku: project.sku,
      created_at: project.created_at,
      landing: landing && { slug: landing.slug, published, url: (published ? landingUrl : draftUrl)(origin, landing) },
      verdict,
      category,
      reasons,
      source: verdict && (project.overruled ? 'admin' : 'rules'),
    }
  })
}

const DECISION = {
  verdict: field.oneOf(['allowed', 'restricted', 'prohibited', 'auto']),
  note: field.text(500).default(''),
}
const ACTIONS = {
  allowed: 'дозволив рекламу',
  restricted: 'обмежив рекламу',
  prohibited: 'заборонив рекламу',
  auto: 'повернув правилам рекламу',
}

export default [
  route('GET /api/admin/ads/moderation', OPERATOR, (call): ModerationLists => {
    const owners = ownersOf(call.common)
    const attempts = owners.flatMap((owner) =>
      call
        .storeOf(owner.id)
        .blockedAdAttempt.all()
        .map((attempt) => ({ ...attempt, owner })),
    )
    return {
      items: newestFirst(owners.flatMap((owner) => itemsOf(call, owner))),
      blocked: newestFirst(attempts).map(({ id, owner, created_at, name, moderation }) => ({
        id: keyOf(owner.id, id),
        ts: created_at,
        email: owner.email,
        user_id: owner.id,
        summary: [name, moderation.reason].filter(Boolean).join(' — '),
      })),
    }
  }),

  route('POST /api/admin/ads/projects/:id/moderation', { ...OPERATOR, body: DECISION }, (call) => {
    const { store, owner, id } = openKey(call)
    const { verdict, note } = call.body
    const project = store.adProject.get(id) ?? refuse(404, 'Проєкт не знайдено')
    const reason = verdict === 'allowed' ? '' : note || 'Рішення модератора'
    const overruled = verdict === 'auto' ? undefined : { verdict, reason, reasons: reason ? [reason] : [] }
    store.adProject.put({ ...project, overruled })
    const landing = store.landing.get(id)
    if (landing) store.landing.put({ ...landing, disabled_by_admin: verdict === 'prohibited' })
    audit(call, `${ACTIONS[verdict]} ${project.sku}`, owner.email)
  }),
]
