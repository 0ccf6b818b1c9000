import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import type { PipelineCardRecord, PipelineRecord, PipelineStageRecord, StageSettings } from './pipeline'

export const usePipelines = () => useRead<{ items?: PipelineRecord[] }>('/api/pipelines')
export const usePipeline = (id: number | undefined) =>
  useRead<{ stages?: PipelineStageRecord[] }>(id === undefined ? null : `/api/pipelines/${id}`)

/** Also a refused write reads the board again: it may have been refused because the board has changed. */
async function changeBoard(method: WriteMethod, path: string, body?: unknown) {
  try {
    await sendJson(method, `/api/pipelines${path}`, body)
  } finally {
    await refreshKeys('/api/pipelines')
  }
}

export const createStage = (pipeline: number, stage: StageSettings) => changeBoard('POST', `/${pipeline}/stages`, stage)
export const saveStage = (id: number, stage: StageSettings) => changeBoard('PATCH', `/stages/${id}`, stage)
export const deleteStage = (id: number, cardsTo?: number) =>
  changeBoard('DELETE', `/stages/${id}${cardsTo ? `?move_cards_to_stage_id=${cardsTo}` : ''}`)

export type DealFields = Pick<PipelineCardRecord, 'title' | 'description' | 'value_uah'>
type NewDeal = Partial<PipelineCardRecord> & { pipeline_id: number; stage_id: number; title: string }

/** The deal as it stands on its board now. */
export async function readDeal(pipeline: number, id: number) {
  const { stages = [] } = await readOnce<{ stages?: PipelineStageRecord[] }>(`/api/pipelines/${pipeline}`)
  return stages.flatMap(({ cards }) => cards).find((card) => card.id === id)
}
export const createDeal = (deal: NewDeal) => changeBoard('POST', '/cards', deal)
export const saveDeal = ({ id, stage_id }: PipelineCardRecord, fields: DealFields) =>
  changeBoard('PATCH', `/cards/${id}`, { ...fields, stage_id })
export const moveDeal = (id: number, stage_id: number, position?: number) =>
  changeBoard('PATCH', `/cards/${id}`, { stage_id, position })
export const deleteDeal = (id: number) => changeBoard('DELETE', `/cards/${id}`)
