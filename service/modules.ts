/*
 * Gathers what the subsystems offer into the flat lists of seeds, listeners, due work and routes
 * for the whole service. Each list is built once, when this module loads, and keeps the order of
 * MODULES. A new subsystem takes part in all of them by being imported and added to that array.
 */
import ads from './ads/module'
import aiCards from './ai_cards/module'
import assistant from './assistant/module'
import automations from './automations/module'
import catalogue from './catalogue/module'
import conversations from './conversations/module'
import { fileRoutes } from './core/files'
import type { Module } from './core/module'
import { outsideRoutes } from './core/outside'
import crm from './crm/module'
import dropship from './dropship/module'
import finance from './finance/module'
import integrators from './integrators/module'
import operator from './operator/module'
import orders from './orders/module'
import payments from './payments/module'
import phone from './phone/module'
import production from './production/module'
import products from './products/module'
import settings from './settings/module'
import shell from './shell/module'
import shops from './shops/module'
import site from './site/module'
import stock from './stock/module'
import waybills from './waybills/module'

/** One line for each subsystem. Demo data is made in this order, unless a seed names one that it comes `after`. */
export const MODULES: readonly Module[] = [
  shell,
  shops,
  orders,
  waybills,
  stock,
  catalogue,
  payments,
  conversations,
  finance,
  crm,
  products,
  aiCards,
  automations,
  settings,
  integrators,
  assistant,
  production,
  dropship,
  ads,
  phone,
  operator,
  site,
]

/**
 * Seeds, listeners, due work and outside entries are optional in a module, hence the empty
 * defaults; routes has none, so a module must supply it.
 */
export const SEEDS = MODULES.flatMap(({ seeds = [] }) => seeds)
export const LISTENERS = MODULES.flatMap(({ listeners = [] }) => listeners)
export const DUE = MODULES.flatMap(({ due = [] }) => due)
/**
 * Module routes come first, then the file routes. The outside entries of all modules are joined
 * before a single call turns them into routes.
 */
export const ROUTES = [
  ...MODULES.flatMap(({ routes }) => routes),
  ...fileRoutes,
  ...outsideRoutes(MODULES.flatMap(({ outside = [] }) => outside)),
]
