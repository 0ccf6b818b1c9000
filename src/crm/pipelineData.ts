import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import './crmContract'
import type { PipelineCardRecord, StageSettings } from './pipeline'

export const usePipelines = () => useRead('/api/pipelines')
export const usePipeline = (id: number | undefined) =>
  useRead(id === undefined ? null : at('/api/pipelines/:id', { id }))

/** Also a refused write reads the board again: it may have been refused because the board has changed. */
const changeBoard = (write: Promise<unknown>) => thenRefreshed(write, '/api/pipelines')
export const rereadBoard = () => rereadKeys('/api/pipelines')

export const createStage = (pipeline: number, stage: StageSettings) =>
  changeBoard(sendJson('POST', at('/api/pipelines/:id/stages', { id: pipeline }), stage))
export const saveStage = (id: number, stage: StageSettings) =>
  changeBoard(sendJson('PATCH', at('/api/pipelines/stages/:id', { id }), stage))
export const deleteStage = (id: number, cardsTo?: number) =>
  changeBoard(sendJson('DELETE', at('/api/pipelines/stages/:id', { id, move_cards_to_stage_id: cardsTo })))

export type DealFields = Pick<PipelineCardRecord, 'title' | 'description' | 'value_uah'>
type NewDeal = Partial<PipelineCardRecord> & { pipeline_id: number; stage_id: number; title: string }

const readStages = async (pipeline: number) => (await readOnce(at('/api/pipelines/:id', { id: pipeline }))).stages
export const readStage = async (pipeline: number, id: number) =>
  (await readStages(pipeline)).find((stage) => stage.id === id)
/** The deal as it stands on its board now. */
export async function readDeal(pipeline: number, id: number) {
  return (await readStages(pipeline)).flatMap(({ cards }) => cards).find((card) => card.id === id)
}
export const createDeal = (deal: NewDeal) => changeBoard(sendJson('POST', '/api/pipelines/cards', deal))
export const saveDeal = (id: number, fields: DealFields & { stage_id: number }) =>
  changeBoard(sendJson('PATCH', at('/api/pipelines/cards/:id', { id }), fields))
export const moveDeal = (id: number, stage_id: number, position?: number) =>
  changeBoard(sendJson('PATCH', at('/api/pipelines/cards/:id', { id }), { stage_id, position }))
/** Names the move of a deal: of quick ones the last counts. */
export const dealStageKey = (id: number) => `deal-stage:${id}`
export const deleteDeal = (id: number) => changeBoard(sendJson('DELETE', at('/api/pipelines/cards/:id', { id })))
