import auth from './auth'
import orders from './orders'
import ordersLabels from './ordersLabels'
import { orderSeed } from './ordersSeed'
import ordersStatus from './ordersStatus'
import ordersTexts from './ordersTexts'
import ordersWork from './ordersWork'
import pickLists from './pickLists'
import type { Route } from './route'
import type { Seed } from './seed'

/** Every family of addresses: one line each, by subsystem. */
export const ROUTES: readonly Route[] = [
  // accounts
  ...auth,
  // orders
  ...orders,
  ...ordersStatus,
  ...ordersLabels,
  ...ordersWork,
  ...ordersTexts,
  ...pickLists,
]

/** The demo data, in the order in which it is made. */
export const SEEDS: readonly Seed[] = [
  // orders
  orderSeed,
]
