/*
 * Reads the list of card batches and sends the commands that pause, resume or cancel one.
 */
import { at } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '../ai_cardsContract'
import type { ListingBatchRecord } from '../priceBatch'

export const BATCHES = '/api/listing/batch'
type BatchList = { items: ListingBatchRecord[] }

/**
 * Five seconds while at least one batch runs, otherwise 0; a paused batch alone doesn't count as
 * running.
 */
const batchInterval = (list: BatchList | undefined) =>
  list?.items.some(({ status }) => status === 'running') ? 5_000 : 0
export const useBatches = () => useRead(BATCHES, { refreshInterval: batchInterval })

export const steerBatch = (id: number, control: 'pause' | 'resume' | 'cancel') =>
  thenRefreshed(sendJson('POST', at(`/api/listing/batch/:id/${control}`, { id })), BATCHES)
