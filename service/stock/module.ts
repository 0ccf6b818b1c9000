import type { Module } from '../core/module'
import accountingRoutes from './accountingRoutes'
import batchRoutes from './batchRoutes'
import { cardsSeed } from './cardsSeed'
import contentRoutes from './contentRoutes'
import { deliveredWereBought } from './deliveredGoods'
import { countInPlaces, partFromLists } from './earlierCounts'
import { replaceExpired } from './expiredOrders'
import feedRoutes from './feedRoutes'
import historyRoutes from './historyRoutes'
import incomingRoutes from './incomingRoutes'
import { ledgerSeed } from './ledgerSeed'
import linkRoutes from './linkRoutes'
import listRoutes from './listRoutes'
import modeRoutes from './modeRoutes'
import openingDebtRoutes from './openingDebtRoutes'
import parcelRoutes from './parcelRoutes'
import priceRoutes from './priceRoutes'
import productImportRoutes from './productImportRoutes'
import purchasesImportRoutes from './purchasesImportRoutes'
import { purchasesSeed } from './purchasesSeed'
import quantityRoutes from './quantityRoutes'
import reconcileRoutes from './reconcileRoutes'
import scanRoutes from './scanRoutes'
import turnoverRoutes from './turnoverRoutes'
import { tellCardsAgain } from './untoldCards'

export default {
  routes: [
    ...accountingRoutes,
    ...batchRoutes,
    ...contentRoutes,
    ...feedRoutes,
    ...historyRoutes,
    ...incomingRoutes,
    ...linkRoutes,
    ...listRoutes,
    ...modeRoutes,
    ...openingDebtRoutes,
    ...parcelRoutes,
    ...priceRoutes,
    ...productImportRoutes,
    ...purchasesImportRoutes,
    ...quantityRoutes,
    ...reconcileRoutes,
    ...scanRoutes,
    ...turnoverRoutes,
  ],
  listeners: deliveredWereBought,
  due: [countInPlaces, partFromLists, tellCardsAgain, replaceExpired],
  seeds: [cardsSeed, purchasesSeed, ledgerSeed],
} satisfies Module
