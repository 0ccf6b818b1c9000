import { on } from '../core/events'
import type { Module } from '../core/module'
import bulkMessageRoutes from './bulkMessageRoutes'
import customerRoutes from './customerRoutes'
import { giveFirstPipeline } from './pipelineFacts'
import pipelineRoutes from './pipelineRoutes'
import { buyerTagSeed, pipelineSeed, taskSeed } from './seed'
import { askToCallBack, closeCallBack } from './taskFacts'
import { remindOfTasks } from './taskReminders'
import taskRoutes from './taskRoutes'

export default {
  routes: [...customerRoutes, ...bulkMessageRoutes, ...taskRoutes, ...pipelineRoutes],
  listeners: [
    on('call.missed', ({ store, call, isAlerting, isReplay, at }) => {
      if (isAlerting && call.phone && !isReplay) askToCallBack(store, call.phone, at)
    }),
    on('call.returned', ({ store, call, at }) => closeCallBack(store, call.phone, at)),
  ],
  due: [remindOfTasks, giveFirstPipeline],
  seeds: [buyerTagSeed, taskSeed, pipelineSeed],
} satisfies Module
