import type { Module } from '../core/module'
import accountRoutes from './accountRoutes'
import { openApiRoute } from './openApi'
import orderRoutes from './orderRoutes'
import productRoutes from './productRoutes'
import stockRoutes from './stockRoutes'

const METHODS = [...accountRoutes, ...orderRoutes, ...productRoutes, ...stockRoutes]

export default { routes: [...METHODS, openApiRoute(METHODS)] } satisfies Module
