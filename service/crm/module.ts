import { talkSeconds } from '../conversations/callFacts'
import { on } from '../core/events'
import type { Module } from '../core/module'
import bulkMessageRoutes from './bulkMessageRoutes'
import { buyerGoes, buyerIsNamed } from './buyerNames'
import customerRoutes from './customerRoutes'
import { giveFirstPipeline } from './pipelineFacts'
import pipelineRoutes from './pipelineRoutes'
import { buyerTagSeed, pipelineSeed, taskSeed } from './seed'
import { askToCallBack, closeCallBack, noteTry } from './taskFacts'
import { remindOfTasks } from './taskReminders'
import taskRoutes from './taskRoutes'

export default {
  routes: [...customerRoutes, ...bulkMessageRoutes, ...taskRoutes, ...pipelineRoutes],
  listeners: [
    buyerIsNamed,
    buyerGoes,
    on('call.missed', ({ store, call, isAlerting, isReplay, at }) => {
      if (isAlerting && call.phone && !isReplay) askToCallBack(store, call.phone, at)
    }),
    on('call.returned', ({ store, call, at }) => {
      if (talkSeconds(call) > 0) closeCallBack(store, call.phone, at)
      else noteTry(store, call.phone, call.started_at)
    }),
  ],
  due: [remindOfTasks, giveFirstPipeline],
  seeds: [buyerTagSeed, taskSeed, pipelineSeed],
} satisfies Module
