/*
 * Gathers what the shops' side offers into one Module object: the request routes, the due jobs,
 * the form for outside and the demo seeds. A new route file here has to be spread into routes to
 * be part of it.
 */
import type { Module } from '../core/module'
import { tellOfEndedKeys } from './bankKeys'
import bankRoutes, { bankSeed } from './bankRoutes'
import carrierRoutes from './carrierRoutes'
import connectionRoutes from './connectionRoutes'
import { endedKeyForm } from './endedKeys'
import { bringFirstSyncs } from './firstSync'
import { shopSeed } from './seed'
import shopRoutes from './shopRoutes'
import siteApiRoutes from './siteApiRoutes'
import syncRoutes, { bringSyncedOrders, syncSeed } from './syncRoutes'

export default {
  routes: [...bankRoutes, ...carrierRoutes, ...connectionRoutes, ...shopRoutes, ...siteApiRoutes, ...syncRoutes],
  due: [bringFirstSyncs, bringSyncedOrders, tellOfEndedKeys],
  outside: [endedKeyForm],
  seeds: [syncSeed, shopSeed, bankSeed],
} satisfies Module
