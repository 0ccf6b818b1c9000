/*
 * Joins the route lists of six finance files with the finance seed into one object, whose shape is
 * checked against Module.
 */
import type { Module } from '../core/module'
import expenseRoutes from './expenseRoutes'
import goodsRoutes from './goodsRoutes'
import kpiRoutes from './kpiRoutes'
import parcelRoutes from './parcelRoutes'
import reportRoutes from './reportRoutes'
import { financeSeed } from './seed'
import singleTaxRoutes from './singleTaxRoutes'

export default {
  routes: [...kpiRoutes, ...parcelRoutes, ...goodsRoutes, ...reportRoutes, ...expenseRoutes, ...singleTaxRoutes],
  seeds: [financeSeed],
} satisfies Module
