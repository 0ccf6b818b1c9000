/*
 * Gathers the routes of the products section, its seed and its recurring checks into the one
 * description that the core's Module type asks for.
 */
import type { Module } from '../core/module'
import adviceRoutes from './adviceRoutes'
import { checkCompetitors } from './competitorFacts'
import competitorRoutes from './competitorRoutes'
import priceRoutes from './priceRoutes'
import { advanceRuns } from './runFacts'
import runRoutes from './runRoutes'
import salesRoutes from './salesRoutes'
import { productsSeed } from './seed'
import trendRoutes from './trendRoutes'

/**
 * `satisfies` checks the shape without widening the type of the value.
 */
export default {
  routes: [...adviceRoutes, ...competitorRoutes, ...priceRoutes, ...runRoutes, ...salesRoutes, ...trendRoutes],
  seeds: [productsSeed],
  due: [checkCompetitors, advanceRuns],
} satisfies Module
