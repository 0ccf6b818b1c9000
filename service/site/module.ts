import type { Module } from '../core/module'
import blogRoutes from './blogRoutes'
import contactRoutes from './contactRoutes'
import deletionRoutes from './deletionRoutes'

export default { routes: [...contactRoutes, ...blogRoutes, ...deletionRoutes] } satisfies Module
