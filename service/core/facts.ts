import type { Collection, Doc, Open } from './store'

/**
 * The collections of an account's store. Every module names its own by declaration merging:
 *
 *     declare module '../core/facts' {
 *       interface Facts { order: OrderFacts }
 *     }
 *
 * and uses them as `store.order.get(id)`, `.all()`, `.where('ttn', number)`, `.put(order)`, `.remove(id)`, `.nextId()`.
 * Times are ISO texts ("2026-03-05T09:30:00.000Z"), days "2026-03-05": those of the demo accounts move on by themselves.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface Facts {}

/** The collections that belong to no single account: accounts, sessions, codes, mails. Filled in the same way. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface CommonFacts {}

type StoreFor<F> = { readonly [K in keyof F]: F[K] extends Doc ? Collection<F[K]> : never }
export type Store = StoreFor<Facts>
export type Common = StoreFor<CommonFacts>

const COMMON = 0

/** Why a transaction happens. Events and the action log read it, so that no function has to hand it on. */
interface Circumstances {
  actor: { id: number; name: string } | null
  isReplay: boolean
}
const circumstances = new WeakMap<Open, Circumstances>()
const origins = new WeakMap<Store, { open: Open; account: number }>()

export function storeOf(open: Open, account: number): Store {
  if (!(account > 0)) throw new Error('A store belongs to an account')
  const store = collectionsOf(open, account) as Store
  origins.set(store, { open, account })
  return store
}
export const commonOf = (open: Open) => collectionsOf(open, COMMON) as Common

function originOf(store: Store) {
  const origin = origins.get(store)
  if (!origin) throw new Error('A store comes from storeOf')
  return origin
}
/** Whose records these are. */
export const accountOf = (store: Store): number => originOf(store).account
/** The common records, in the same transaction as this store. */
export const commonBeside = (store: Store): Common => commonOf(originOf(store).open)

/** How this store's transaction opens collections, whosever they are. */
export const openOf = (store: Store): Open => originOf(store).open

/** Another account's records, in the same transaction as this store. */
export const storeBeside = (store: Store, account: number): Store => storeOf(originOf(store).open, account)

/** Removes all that an account keeps, with its files and the public codes that lead to it. */
export function emptyStore(store: Store) {
  const { open, account } = originOf(store)
  const { publicCode, file } = commonOf(open)
  open.empty(account)
  for (const { id } of publicCode.where('account', account)) publicCode.remove(id)
  for (const { id } of file.where('account', account)) file.remove(id)
}

export function circumstancesOf(store: Store): Circumstances {
  const { open } = originOf(store)
  const known = circumstances.get(open) ?? { actor: null, isReplay: false }
  circumstances.set(open, known)
  return known
}

/** Made once for each transaction: asking for the common records beside a store happens for every row of a list. */
const made = new WeakMap<Open, Map<number, object>>()

function collectionsOf(open: Open, account: number): object {
  const ofOpen = made.get(open) ?? new Map<number, object>()
  made.set(open, ofOpen)
  const known = ofOpen.get(account)
  if (known) return known
  const opened = new Map<string, unknown>()
  const collections = new Proxy(
    {},
    {
      get(_target, kind) {
        if (typeof kind !== 'string') return undefined
        if (!opened.has(kind)) opened.set(kind, open(account, kind))
        return opened.get(kind)
      },
    },
  )
  ofOpen.set(account, collections)
  return collections
}
