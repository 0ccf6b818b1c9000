import type { Module } from '../core/module'
import balanceRoutes from './balanceRoutes'
import linkRoutes from './linkRoutes'
import orderRoutes from './orderRoutes'
import pageRoutes from './pageRoutes'
import { moveDueParcels } from './parcelFacts'
import { dropperSeed } from './seed'
import { telegramForm } from './telegramForm'

export default {
  routes: [...linkRoutes, ...orderRoutes, ...balanceRoutes, ...pageRoutes],
  seeds: [dropperSeed],
  due: [moveDueParcels],
  outside: [telegramForm],
} satisfies Module
