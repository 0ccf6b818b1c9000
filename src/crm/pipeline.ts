import { formatUah } from '@/core/format'
import { parseServerDate } from '@/core/time'

export interface PipelineRecord {
  id: number
  name: string
}

export interface PipelineCardRecord {
  id: number
  title: string
  description: string | null
  value_uah: number | null
  stage_id: number
  /** The order's number at its channel. */
  order_id: string | null
  order_marketplace: string | null
  customer_id: number | null
  due_at: string | null
  assignee_label: string | null
  closed_at: string | null
}

export interface StageSettings {
  name: string
  color: string
  is_won: boolean
  is_lost: boolean
}

/** A member of the team is told the stages only: no cards, and no figures of them. */
export interface PipelineStageRecord extends StageSettings {
  id: number
  cards_count: number
  cards_value_uah: number
  cards: PipelineCardRecord[]
}

export const STAGE_COLORS = [
  '#94a3b8',
  '#f59e0b',
  '#6366f1',
  '#16a34a',
  '#ef4444',
  '#06b6d4',
  '#a855f7',
  '#ec4899',
  '#84cc16',
] as const
export const NEW_STAGE: StageSettings = { name: '', color: '#6366f1', is_won: false, is_lost: false }

export const stageColor = ({ color }: Pick<StageSettings, 'color'>) => color || 'var(--text-3)'

export const dealSum = (sum: number | null | undefined) => formatUah(sum ?? 0)

export function isDealOverdue(card: Pick<PipelineCardRecord, 'due_at' | 'closed_at'>, now = new Date()): boolean {
  const due = parseServerDate(card.due_at)
  return due !== null && due < now && !card.closed_at
}

/** Pipelines or stages, for a list to choose from. */
export const optionsOf = (named: readonly PipelineRecord[]) => named.map(({ id, name }) => [String(id), name] as const)

/** The chosen one of them; until one is chosen, the first. */
export const chosenOf = <Named extends PipelineRecord>(named: readonly Named[], choice: string): Named | undefined =>
  named.find(({ id }) => String(id) === choice) ?? named[0]
