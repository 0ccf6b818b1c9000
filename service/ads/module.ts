/*
 * Gathers the advertising routes, seeds, listeners and due jobs into the one object that the
 * module exports.
 */
import type { Module } from '../core/module'
import { landingsOutliveShop } from './adFacts'
import campaignRoutes from './campaignRoutes'
import creativeRoutes from './creativeRoutes'
import { finishJobs } from './jobFacts'
import jobRoutes from './jobRoutes'
import pageRoutes from './landing_page/pageRoutes'
import landingRoutes from './landings/landingRoutes'
import landingsSeed from './landings/seed'
import motionRoutes from './motionRoutes'
import productRoutes from './productRoutes'
import projectRoutes from './projectRoutes'
import reportRoutes from './reportRoutes'
import { adsSeed } from './seed'

/**
 * `satisfies` checks the shape against `Module` but keeps the inferred type. The route lists are
 * spread, so `routes` is one flat array in the order written here.
 */
export default {
  routes: [
    ...projectRoutes,
    ...landingRoutes,
    ...pageRoutes,
    ...campaignRoutes,
    ...creativeRoutes,
    ...jobRoutes,
    ...motionRoutes,
    ...productRoutes,
    ...reportRoutes,
  ],
  seeds: [adsSeed, landingsSeed],
  listeners: [landingsOutliveShop],
  due: [finishJobs],
} satisfies Module
