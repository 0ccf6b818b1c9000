import { hasRight } from '@/core/access'
import type { PipelineStageRecord, StageSettings } from '@/crm/pipeline'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { dealsOf, makeDeal, placeDeal, stageRecord, stagesOf, withClosing } from './pipelineFacts'

/** The board is the owner's; the order card lets everybody who has it choose a stage and add a deal. */
const FROM_ORDER_CARD = ['owner', 'orders'] as const

const STAGE = {
  name: field.filled(100, 'Введи назву'),
  color: field.text(7).refine((color) => /^(#[\da-f]{6})?$/i.test(color), 'Некоректний колір'),
  is_won: field.flag(),
  is_lost: field.flag(),
}
const TITLE = field.filled(300, 'Введи назву угоди')
const DEAL = { description: field.maybe(field.text(5_000)), value_uah: field.maybe(field.amount()) }

type Key = string | number | undefined
const askedPipeline = (store: Store, id: Key) => store.pipeline.get(Number(id)) ?? refuse(404, 'Воронку не знайдено')
const askedDeal = (store: Store, id: Key) => store.deal.get(Number(id)) ?? refuse(404, 'Угоду не знайдено')

function askedStage(store: Store, id: Key, pipeline?: number) {
  const stage = store.pipelineStage.get(Number(id)) ?? refuse(404, 'Стадію не знайдено')
  if (pipeline !== undefined && stage.pipeline_id !== pipeline) refuse(422, 'Ця стадія належить іншій воронці')
  return stage
}

function checked(stage: StageSettings): StageSettings {
  if (stage.is_won && stage.is_lost) refuse(422, 'Стадія не може бути водночас успіхом і втратою')
  return stage
}

export default [
  route('GET /api/pipelines', { right: FROM_ORDER_CARD }, ({ store }) => ({
    items: store.pipeline.all().toSorted((one, other) => one.id - other.id),
  })),

  route('GET /api/pipelines/:id', { right: FROM_ORDER_CARD }, ({ store, params, user }) => {
    const pipeline = askedPipeline(store, params.id)
    const stages = stagesOf(store, pipeline.id)
    if (hasRight(user, 'owner')) return { ...pipeline, stages: stages.map((stage) => stageRecord(store, stage)) }
    // A member learns the stages only: what is left out counts as none.
    const bare: Partial<PipelineStageRecord>[] = stages
    return { ...pipeline, stages: bare as PipelineStageRecord[] }
  }),

  route('POST /api/pipelines/:id/stages', { right: 'owner', body: STAGE }, ({ store, params, body }) => {
    const pipeline_id = askedPipeline(store, params.id).id
    return store.pipelineStage.put({ ...checked(body), id: store.pipelineStage.nextId(), pipeline_id })
  }),

  route('PATCH /api/pipelines/stages/:id', { right: 'owner', body: STAGE }, ({ store, params, body, at }) => {
    const stage = store.pipelineStage.put({ ...askedStage(store, params.id), ...checked(body) })
    for (const deal of dealsOf(store, stage.id)) store.deal.put(withClosing(deal, stage, at))
    return stage
  }),

  route(
    'DELETE /api/pipelines/stages/:id',
    { right: 'owner', query: { move_cards_to_stage_id: field.id().optional() } },
    ({ store, params, query, at }) => {
      const stage = askedStage(store, params.id)
      const deals = dealsOf(store, stage.id)
      const to = query.move_cards_to_stage_id
      if (deals.length > 0) {
        if (to === undefined || to === stage.id)
          refuse(409, `У стадії ${deals.length} карток — обери куди їх перенести`)
        const target = askedStage(store, to, stage.pipeline_id)
        for (const deal of deals) placeDeal(store, deal, target, at)
      }
      store.pipelineStage.remove(stage.id)
    },
  ),

  route(
    'POST /api/pipelines/cards',
    {
      right: FROM_ORDER_CARD,
      body: {
        ...DEAL,
        title: TITLE,
        pipeline_id: field.id(),
        stage_id: field.id(),
        customer_id: field.maybe(field.id()),
        order_id: field.maybe(field.text(100)),
        order_marketplace: field.maybe(field.text(40)),
      },
    },
    ({ store, body: { pipeline_id, stage_id, ...known }, at }) => ({
      id: makeDeal(store, askedStage(store, stage_id, pipeline_id), known, at),
    }),
  ),

  route(
    'PATCH /api/pipelines/cards/:id',
    {
      right: 'owner',
      body: {
        ...DEAL,
        title: TITLE.optional(),
        stage_id: field.id().optional(),
        position: field.whole(1, 1_000_000).optional(),
      },
    },
    ({ store, params, body: { stage_id, position, ...change }, at }) => {
      const deal = store.deal.put({ ...askedDeal(store, params.id), ...change })
      const stage = askedStage(store, stage_id ?? deal.stage_id, askedStage(store, deal.stage_id).pipeline_id)
      // An edit names the stage too, and must not send the card to the end of its column.
      if (stage.id !== deal.stage_id || position) placeDeal(store, deal, stage, at, position)
    },
  ),

  route('DELETE /api/pipelines/cards/:id', { right: 'owner' }, ({ store, params }) => {
    store.deal.remove(askedDeal(store, params.id).id)
  }),
]
