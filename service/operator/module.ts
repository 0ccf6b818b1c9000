import type { Module } from '../core/module'
import drawerRoutes from './drawerRoutes'
import { keepDraft } from './inboxFacts'
import inboxRoutes from './inboxRoutes'
import leadRoutes from './leadRoutes'
import mascotRoutes from './mascotRoutes'
import moderationRoutes from './moderationRoutes'
import moneyRoutes from './moneyRoutes'
import { operatorSeed, pastSeed } from './seed'
import userRoutes from './userRoutes'
import viberRoutes from './viberRoutes'

export default {
  routes: [
    ...userRoutes,
    ...drawerRoutes,
    ...leadRoutes,
    ...moneyRoutes,
    ...viberRoutes,
    ...moderationRoutes,
    ...inboxRoutes,
    ...mascotRoutes,
  ],
  listeners: [keepDraft],
  seeds: [pastSeed, operatorSeed],
} satisfies Module
