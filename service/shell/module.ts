import type { Module } from '../core/module'
import outboxRoutes from '../core/outbox'
import authRoutes from './authRoutes'
import googleRoutes from './googleRoutes'
import printNameRoutes from './printNameRoutes'
import securityRoutes from './securityRoutes'
import startupRoutes from './startupRoutes'

export default {
  routes: [...authRoutes, ...googleRoutes, ...printNameRoutes, ...securityRoutes, ...startupRoutes, ...outboxRoutes],
} satisfies Module
