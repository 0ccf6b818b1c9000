import type { Module } from '../core/module'
import documentRoutes from './documentRoutes'
import fopRoutes from './fopRoutes'
import goodsRoutes from './goodsRoutes'
import labelRoutes from './labelRoutes'
import listRoutes from './listRoutes'
import { orderLog } from './orderLog'
import pickListRoutes from './pickListRoutes'
import { orderSeed } from './seed'
import statusRoutes from './statusRoutes'
import templateRoutes from './templateRoutes'
import { waybillsKeepTheirs } from './waybillFacts'

export default {
  routes: [
    ...documentRoutes,
    ...fopRoutes,
    ...goodsRoutes,
    ...labelRoutes,
    ...listRoutes,
    ...pickListRoutes,
    ...statusRoutes,
    ...templateRoutes,
  ],
  listeners: [...orderLog, ...waybillsKeepTheirs],
  seeds: [orderSeed],
} satisfies Module
