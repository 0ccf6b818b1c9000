import type { Module } from '../core/module'
import { freePaymentsOfDeleted } from './bankFacts'
import { tellOfEndingKeys } from './bankKeys'
import bankRoutes, { bankSeed } from './bankRoutes'
import carrierRoutes from './carrierRoutes'
import connectionRoutes from './connectionRoutes'
import { bringFirstSyncs } from './firstSync'
import { shopSeed } from './seed'
import shopRoutes from './shopRoutes'
import siteApiRoutes from './siteApiRoutes'
import syncRoutes, { bringSyncedOrders, syncSeed } from './syncRoutes'

export default {
  routes: [...bankRoutes, ...carrierRoutes, ...connectionRoutes, ...shopRoutes, ...siteApiRoutes, ...syncRoutes],
  listeners: freePaymentsOfDeleted,
  due: [bringFirstSyncs, bringSyncedOrders, tellOfEndingKeys],
  seeds: [syncSeed, shopSeed, bankSeed],
} satisfies Module
