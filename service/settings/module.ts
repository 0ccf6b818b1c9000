/*
 * Joins the settings routes, their seed and the assistant's outside forms into one object for the
 * service core; `satisfies` checks its shape, and a route list imported here takes effect in this
 * module only once it is spread into `routes`.
 */
import type { Module } from '../core/module'
import apiKeyRoutes from './apiKeyRoutes'
import { assistantForms } from './assistantForms'
import assistantRoutes from './assistantRoutes'
import chatTemplateRoutes from './chatTemplateRoutes'
import knowledgeRoutes from './knowledgeRoutes'
import logRoutes from './logRoutes'
import oneCRoutes from './oneCRoutes'
import profileRoutes from './profileRoutes'
import referralRoutes from './referralRoutes'
import { settingsSeed } from './seed'
import teamRoutes from './teamRoutes'

export default {
  routes: [
    ...profileRoutes,
    ...teamRoutes,
    ...chatTemplateRoutes,
    ...knowledgeRoutes,
    ...apiKeyRoutes,
    ...oneCRoutes,
    ...assistantRoutes,
    ...referralRoutes,
    ...logRoutes,
  ],
  seeds: [settingsSeed],
  outside: assistantForms,
} satisfies Module
