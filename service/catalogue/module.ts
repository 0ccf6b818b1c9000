import type { Module } from '../core/module'
import categoryRoutes from './categoryRoutes'
import { fetchDueFeeds } from './feedFacts'
import feedRoutes from './feedRoutes'
import kitRoutes from './kitRoutes'
import offerRoutes from './offerRoutes'
import orderRoutes from './orderRoutes'
import outfeedRoutes from './outfeedRoutes'
import productRoutes from './productRoutes'
import { advancePublications } from './publications'
import publishRoutes from './publishRoutes'
import { openChannelOfSale } from './saveProduct'
import { catalogueSeed } from './seed'
import selectionRoutes from './selectionRoutes'
import siteImportRoutes from './siteImportRoutes'
import { closeStorefront } from './storefrontFacts'
import storefrontRoutes from './storefrontRoutes'
import storefrontSettingsRoutes from './storefrontSettingsRoutes'
import telegramRoutes from './telegramRoutes'
import unifyRoutes from './unifyRoutes'

export default {
  routes: [
    ...categoryRoutes,
    ...feedRoutes,
    ...kitRoutes,
    ...offerRoutes,
    ...orderRoutes,
    ...outfeedRoutes,
    ...productRoutes,
    ...publishRoutes,
    ...selectionRoutes,
    ...siteImportRoutes,
    ...storefrontRoutes,
    ...storefrontSettingsRoutes,
    ...telegramRoutes,
    ...unifyRoutes,
  ],
  seeds: [catalogueSeed],
  listeners: [closeStorefront, openChannelOfSale],
  due: [fetchDueFeeds, advancePublications],
} satisfies Module
