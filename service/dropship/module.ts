import type { Module } from '../core/module'
import balanceRoutes from './balanceRoutes'
import linkRoutes from './linkRoutes'
import orderRoutes from './orderRoutes'
import pageRoutes from './pageRoutes'
import { moveDueParcels } from './parcelFacts'
import { dropperSeed } from './seed'
import { telegramForm } from './telegramForm'
import { shipFromAnother } from './waybillFacts'

export default {
  routes: [...linkRoutes, ...orderRoutes, ...balanceRoutes, ...pageRoutes],
  seeds: [dropperSeed],
  listeners: [shipFromAnother],
  due: [moveDueParcels],
  outside: [telegramForm],
} satisfies Module
