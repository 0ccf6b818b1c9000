import type { Module } from '../core/module'
import adviceRoutes from './adviceRoutes'
import askRoutes from './askRoutes'
import hintRoutes from './hintRoutes'
import onboardingRoutes from './onboardingRoutes'
import { answerByAi, supportSeed } from './supportFacts'
import supportRoutes from './supportRoutes'

export default {
  routes: [...supportRoutes, ...hintRoutes, ...onboardingRoutes, ...adviceRoutes, ...askRoutes],
  due: [answerByAi],
  seeds: [supportSeed],
} satisfies Module
