import type { Module } from '../core/module'
import documentRoutes from './documentRoutes'
import { hidingCosts } from './hiddenCosts'
import materialRoutes from './materialRoutes'
import orderRoutes from './orderRoutes'
import purchaseRoutes from './purchaseRoutes'
import recipeRoutes from './recipeRoutes'
import reportRoutes from './reportRoutes'
import { productionSeed } from './seed'
import supplierRoutes from './supplierRoutes'

export default {
  routes: [
    ...documentRoutes,
    ...materialRoutes,
    ...orderRoutes,
    ...purchaseRoutes,
    ...recipeRoutes,
    ...reportRoutes,
    ...supplierRoutes,
  ].map(hidingCosts),
  seeds: [productionSeed],
} satisfies Module
