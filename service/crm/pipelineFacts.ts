import type { PipelineCardRecord, PipelineRecord, PipelineStageRecord, StageSettings } from '@/crm/pipeline'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { assigneeLabel } from './taskFacts'

interface StageFacts extends StageSettings {
  /** Stages stand in the order in which they were made. */
  id: number
  pipeline_id: number
}
export interface DealFacts extends Omit<PipelineCardRecord, 'assignee_label'> {
  /** Within its stage, from 1. */
  position: number
  assignee_id: number | null
}

declare module '../core/facts' {
  interface Facts {
    pipeline: PipelineRecord
    pipelineStage: StageFacts
    deal: DealFacts
  }
}

export const stagesOf = (store: Store, pipeline: number) =>
  store.pipelineStage.where('pipeline_id', pipeline).toSorted((one, other) => one.id - other.id)

export const dealsOf = (store: Store, stage: number) =>
  store.deal.where('stage_id', stage).toSorted((one, other) => one.position - other.position)

type StagePlan = readonly [name: string, color: string, outcome?: 'won' | 'lost']

export function makePipeline(store: Store, name: string, stages: readonly StagePlan[]): StageFacts[] {
  const pipeline = store.pipeline.put({ id: store.pipeline.nextId(), name })
  return stages.map(([stage, color, outcome]) =>
    store.pipelineStage.put({
      id: store.pipelineStage.nextId(),
      pipeline_id: pipeline.id,
      name: stage,
      color,
      is_won: outcome === 'won',
      is_lost: outcome === 'lost',
    }),
  )
}

/** No screen makes a pipeline, so every account is given one. */
export const giveFirstPipeline: Due = ({ store }) => {
  if (store.pipeline.all().length > 0) return
  makePipeline(store, 'Продажі', [
    ['Нові', '#94a3b8'],
    ['Перемовини', '#f59e0b'],
    ['Чекаємо оплату', '#6366f1'],
    ['Успішно', '#16a34a', 'won'],
    ['Відмова', '#ef4444', 'lost'],
  ])
}

const closes = (stage: StageSettings) => stage.is_won || stage.is_lost

/** A deal is closed exactly while it lies in a stage of won or lost ones. */
export const withClosing = (deal: DealFacts, stage: StageFacts, at: string): DealFacts => ({
  ...deal,
  closed_at: closes(stage) ? (deal.closed_at ?? at) : null,
})

/** Puts a deal at a position of a stage; without one, at its end. */
export function placeDeal(store: Store, deal: DealFacts, stage: StageFacts, at: string, position = Infinity) {
  const arrived = deal.stage_id === stage.id ? deal : { ...deal, stage_id: stage.id, closed_at: null }
  const others = dealsOf(store, stage.id).filter(({ id }) => id !== deal.id)
  const column = others.toSpliced(position - 1, 0, withClosing(arrived, stage, at))
  for (const [index, one] of column.entries())
    if (one.id === deal.id || one.position !== index + 1) store.deal.put({ ...one, position: index + 1 })
}

export function makeDeal(
  store: Store,
  stage: StageFacts,
  known: Pick<DealFacts, 'title'> & Partial<DealFacts>,
  at: string,
) {
  const deal: DealFacts = {
    description: null,
    value_uah: null,
    order_id: null,
    order_marketplace: null,
    customer_id: null,
    due_at: null,
    assignee_id: null,
    closed_at: null,
    ...known,
    id: store.deal.nextId(),
    stage_id: stage.id,
    position: 0,
  }
  placeDeal(store, deal, stage, at)
  return deal.id
}

export function stageRecord(store: Store, { pipeline_id: _, ...stage }: StageFacts): PipelineStageRecord {
  const deals = dealsOf(store, stage.id)
  return {
    ...stage,
    cards_count: deals.length,
    cards_value_uah: sumOf(deals, (deal) => deal.value_uah ?? 0),
    cards: deals.map(({ assignee_id, ...deal }) => ({ ...deal, assignee_label: assigneeLabel(store, assignee_id) })),
  }
}
