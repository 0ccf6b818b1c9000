import auth from './auth'
import google from './google'
import orders, { orderSeed } from './orders'
import outbox from './outbox'
import printNames from './printNames'
import type { Route } from './route'
import type { Seed } from './seed'
import startup from './startup'

/** Every family of addresses: one line each, by subsystem. */
export const ROUTES: readonly Route[] = [
  // start-up
  ...startup,
  // accounts
  ...auth,
  ...google,
  ...outbox,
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
