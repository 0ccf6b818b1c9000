import auth from './auth'
import orders, { orderSeed } from './orders'
import printNames from './printNames'
import type { Route } from './route'
import type { Seed } from './seed'

/** Every family of addresses: one line each, by subsystem. */
export const ROUTES: readonly Route[] = [
  // accounts
  ...auth,
  // orders
  ...orders,
  // labels
  ...printNames,
]

/** The demo data, in the order in which it is made. */
export const SEEDS: readonly Seed[] = [
  // orders
  orderSeed,
]
