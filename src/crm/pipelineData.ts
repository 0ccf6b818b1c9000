/*
 * Reads the boards of deals and sends the changes to their stages and deals. Creating, deleting
 * and moving pass through changeBoard, which refreshes the reads under /api/pipelines once the
 * write has ended. saveStage and saveDeal send only their PATCH; the dialogs hand them to saveForm
 * together with stageIn or dealIn, which tell where in the board's answer the record lies.
 */
import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed, unlessStored } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { having } from '@/core/merged'
import './crmContract'
import type { PipelineCardRecord, StageSettings } from './pipeline'

export const usePipelines = () => useRead('/api/pipelines')
const boardAt = (id: number) => at('/api/pipelines/:id', { id })
/**
 * Without an id the address is null, so no address is ever built from undefined.
 */
export const usePipeline = (id: number | undefined) => useRead(id === undefined ? null : boardAt(id))

/** Also a refused write reads the board again: it may have been refused because the board has changed. */
const changeBoard = (write: Promise<unknown>) => thenRefreshed(write, '/api/pipelines')
export const rereadBoard = () => rereadKeys('/api/pipelines')

export const createStage = (pipeline: number, stage: StageSettings) =>
  changeBoard(sendJson('POST', at('/api/pipelines/:id/stages', { id: pipeline }), stage))
/**
 * Picks the four editable fields, so a whole stage record can be passed in without its id, cards
 * or totals being sent back.
 */
export const stageSettings = ({ name, color, is_won, is_lost }: StageSettings) => ({ name, color, is_won, is_lost })
export const stageIn = (pipeline: number, id: number) =>
  recordIn(
    boardAt(pipeline),
    id,
    ({ stages }) => stages,
    (stage) => stageSettings(stage),
    '/api/pipelines',
  )
export const saveStage = (id: number, stage: StageSettings) =>
  sendJson('PATCH', at('/api/pipelines/stages/:id', { id }), stage)
export const deleteStage = (id: number, cardsTo?: number) =>
  changeBoard(sendJson('DELETE', at('/api/pipelines/stages/:id', { id, move_cards_to_stage_id: cardsTo })))

type DealFields = Pick<PipelineCardRecord, 'title' | 'description' | 'value_uah' | 'stage_id'>
type NewDeal = Partial<PipelineCardRecord> & { pipeline_id: number; stage_id: number; title: string }

export const dealFields = ({ title, description, value_uah, stage_id }: DealFields) => ({
  title,
  description,
  value_uah,
  stage_id,
})
/**
 * Deals lie inside their stages, so the stages are flattened first: the deal is found by id
 * whichever stage holds it now.
 */
export const dealIn = (pipeline: number, id: number) =>
  recordIn(
    boardAt(pipeline),
    id,
    ({ stages }) => stages.flatMap(({ cards }) => cards),
    (deal) => dealFields(deal),
    '/api/pipelines',
  )
export const createDeal = (deal: NewDeal) => changeBoard(sendJson('POST', '/api/pipelines/cards', deal))
export const saveDeal = (id: number, fields: DealFields) =>
  sendJson('PATCH', at('/api/pipelines/cards/:id', { id }), fields)
/**
 * A failed write is checked against the board: the test looks for a card with this id and stage_id
 * in any stage. The position takes no part in that test.
 */
export function moveDeal(pipeline: number, id: number, stage_id: number, position?: number) {
  const write = sendJson('PATCH', at('/api/pipelines/cards/:id', { id }), { stage_id, position })
  const isStored = having({ id, stage_id })
  return changeBoard(
    write.catch(unlessStored(boardAt(pipeline), ({ stages }) => stages.some(({ cards }) => cards.some(isStored)))),
  )
}
/** Names the move of a deal: of quick ones the last counts. */
export const dealStageKey = (id: number) => `deal-stage:${id}`
export const deleteDeal = (id: number) => changeBoard(sendJson('DELETE', at('/api/pipelines/cards/:id', { id })))
