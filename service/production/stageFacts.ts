/*
 * Keeps the production stages of an account and the changes made to them. Reading falls back to
 * three built-in stages while nothing is stored, and every change first writes the stages in
 * effect to the store, so it works on stored rows. Removing a stage also touches production
 * orders, which move to the first stage left.
 */
import type { ProductionStageRecord } from '@/production/records'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'

declare module '../core/facts' {
  interface Facts {
    productionStage: ProductionStageRecord
  }
}

const FIRST_STAGES: readonly ProductionStageRecord[] = [
  { id: 1, name: 'У черзі', color: '#94a3b8', is_final: false },
  { id: 2, name: 'У роботі', color: '#f59e0b', is_final: false },
  { id: 3, name: 'Готово', color: '#22c55e', is_final: true },
]
const COLORS = ['#6366f1', '#0ea5e9', '#ec4899', '#14b8a6', '#a855f7']

/** In the order of the process: a new stage stands before the final one. There is always one. */
export function stagesOf(store: Store): readonly ProductionStageRecord[] {
  const own = store.productionStage.all()
  return own.length ? own.toSorted((a, b) => Number(a.is_final) - Number(b.is_final) || a.id - b.id) : FIRST_STAGES
}
export const firstStageId = (store: Store) => stagesOf(store)[0]?.id ?? null
export const askedStage = (store: Store, id: unknown) =>
  stagesOf(store).find((stage) => stage.id === Number(id)) ?? refuse(404, 'Етап не знайдено')

/** The stages that an account starts with become its own at their first change. */
function ownStages(store: Store) {
  // Without this, the first stage added would be the only stored row, and the built-in ones would
  // vanish from stagesOf.
  for (const stage of stagesOf(store)) store.productionStage.put(stage)
  return store.productionStage
}

export function addStage(store: Store, name: string) {
  const stages = ownStages(store)
  const id = stages.nextId()
  // The colour goes round the five by id: 7 % 5 = 2 takes the third.
  return stages.put({ id, name, color: COLORS[id % COLORS.length] ?? null, is_final: false })
}
export const renameStage = (store: Store, stage: ProductionStageRecord, name: string) =>
  ownStages(store).put({ ...stage, name })

export function removeStage(store: Store, { id }: ProductionStageRecord) {
  // Chosen before anything is written, so a refusal changes nothing. Of stages 1, 2 and 3,
  // removing 3 makes 2 the final one.
  const last = stagesOf(store).findLast((stage) => stage.id !== id) ?? refuse(409, 'Має лишитися хоча б один етап')
  ownStages(store).remove(id)
  store.productionStage.put({ ...last, is_final: true })
  for (const order of store.productionOrder.where('stage_id', id))
    store.productionOrder.put({ ...order, stage_id: firstStageId(store) })
}
