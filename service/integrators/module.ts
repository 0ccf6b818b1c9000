import type { Module } from '../core/module'
import accountRoutes from './accountRoutes'
import { answerUnknown } from './keyRoute'
import { openApiRoute } from './openApi'
import orderRoutes from './orderRoutes'
import productRoutes from './productRoutes'
import stockRoutes from './stockRoutes'
import { sendWebhooks, webhookListeners } from './webhookFacts'
import webhookRoutes from './webhookRoutes'

const METHODS = [...accountRoutes, ...orderRoutes, ...productRoutes, ...stockRoutes, ...webhookRoutes]

export default {
  routes: [...METHODS, openApiRoute(METHODS)],
  listeners: webhookListeners,
  due: [sendWebhooks],
  attach: answerUnknown,
} satisfies Module
