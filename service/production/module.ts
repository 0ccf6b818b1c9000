import type { Module } from '../core/module'
import documentRoutes from './documentRoutes'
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
  ],
  seeds: [productionSeed],
} satisfies Module
