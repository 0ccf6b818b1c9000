import auth from './auth'
import banks, { bankSeed } from './banks'
import counters, { counterSeed } from './counters'
import google from './google'
import olx from './olx'
import onboarding from './onboarding'
import orders from './orders'
import ordersDocuments from './ordersDocuments'
import ordersFop from './ordersFop'
import ordersLabels from './ordersLabels'
import { orderSeed } from './ordersSeed'
import ordersStatus from './ordersStatus'
import ordersTexts from './ordersTexts'
import ordersWork from './ordersWork'
import outbox from './outbox'
import pickLists from './pickLists'
import printNames from './printNames'
import products from './products'
import receipts from './receipts'
import type { Route } from './route'
import scan from './scan'
import security from './security'
import type { Seed } from './seed'
import shops from './shops'
import shopsCarriers from './shopsCarriers'
import shopsConnections from './shopsConnections'
import shopsExternal from './shopsExternal'
import { shopSeed } from './shopsSeed'
import startup from './startup'
import stockMode from './stockMode'
import sync, { syncSeed } from './sync'
import waybills from './waybills'
import waybillsMeest from './waybillsMeest'
import waybillsNp from './waybillsNp'
import waybillsNpCabinet from './waybillsNpCabinet'
import waybillsRozetka from './waybillsRozetka'
import { carrierSeed, waybillSeed } from './waybillsSeed'
import waybillsUkrposhta from './waybillsUkrposhta'

/** Every family of addresses: one line each, by subsystem. */
export const ROUTES: readonly Route[] = [
  // start-up
  ...startup,
  // accounts
  ...auth,
  ...security,
  ...google,
  ...outbox,
  // workspace
  ...counters,
  ...sync,
  ...stockMode,
  // shops
  ...shops,
  ...shopsConnections,
  ...shopsCarriers,
  ...shopsExternal,
  ...onboarding,
  ...olx,
  ...banks,
  // orders
  ...orders,
  ...ordersStatus,
  ...ordersLabels,
  ...ordersWork,
  ...ordersFop,
  ...ordersTexts,
  ...ordersDocuments,
  ...pickLists,
  // products
  ...products,
  // waybills
  ...waybills,
  ...waybillsNp,
  ...waybillsNpCabinet,
  ...waybillsRozetka,
  ...waybillsUkrposhta,
  ...waybillsMeest,
  // receipts
  ...receipts,
  // stock
  ...scan,
  // labels
  ...printNames,
]

/** The demo data, in the order in which it is made. */
export const SEEDS: readonly Seed[] = [
  // workspace
  counterSeed,
  syncSeed,
  // shops
  shopSeed,
  // orders
  orderSeed,
  // banks: their statements tell of the orders
  bankSeed,
  // waybills
  waybillSeed,
  carrierSeed,
]
