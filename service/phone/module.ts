import type { Module } from '../core/module'
import pushRoutes from './pushRoutes'
import widgetRoutes from './widgetRoutes'

export default { routes: [...pushRoutes, ...widgetRoutes] } satisfies Module
