/*
 * Joins the routes, the draft seed and the two functions that advance waiting batches and drafts
 * into one object, checked against Module by satisfies.
 */
import type { Module } from '../core/module'
import batchRoutes, { advanceBatches } from './batchRoutes'
import builderRoutes from './builderRoutes'
import draftRoutes from './draftRoutes'
import { advanceDrafts } from './publications'
import publishRoutes from './publishRoutes'
import { draftsSeed } from './seed'

export default {
  routes: [...builderRoutes, ...draftRoutes, ...publishRoutes, ...batchRoutes],
  seeds: [draftsSeed],
  due: [advanceBatches, advanceDrafts],
} satisfies Module
