/*
 * Decides which accounts the users table lists and in what order. `listedUsers` takes the owners,
 * narrows them by segment and search, sorts them, applies the chosen tile, then applies the login
 * and revenue orders; `withTeams` turns the result into rows and slips in the members of opened
 * teams. The tables of tiles, segments and sorts hold tests and ranks that share one signature.
 * Nothing here keeps state: the whole choice arrives in a `UsersView`.
 */
import { DAY } from '@/core/durations'
import { matches } from '@/core/search'
import { kyivDay, kyivToday } from '@/core/time'
import type { AdminUserRecord, ProfitByUser } from '../adminUser'
import { isOnline, isPhoneFound, parseServerTime } from '../format'

type User = AdminUserRecord
/**
 * Profit comes as a second argument because it is a separate record, keyed by user id; most tests
 * ignore it.
 */
type Test = (user: User, profit: ProfitByUser) => boolean
/** The largest comes first. */
type Rank = (user: User, profit: ProfitByUser) => number

/**
 * Ranks below any real number, so accounts without a figure come last. Negated, as in `seen_old`,
 * it puts them first.
 */
const NEVER = Number.NEGATIVE_INFINITY

/**
 * An online user outranks any timestamp. Otherwise the last visit counts, then the last login, and
 * an account with neither gets `NEVER`.
 */
function lastActivity(user: User): number {
  if (isOnline(user)) return Number.MAX_SAFE_INTEGER
  return parseServerTime(user.last_seen_at) ?? parseServerTime(user.last_login_at) ?? NEVER
}
/**
 * Infinite for an account that was never seen, so it passes any "more than N days" test; hugely
 * negative for one that is online, so it passes none.
 */
const daysAway = (user: User) => (Date.now() - lastActivity(user)) / DAY
/**
 * A missing time counts as 1970: last among the new, first among the old.
 */
const createdAt = (user: User) => parseServerTime(user.created_at) ?? 0
export const hasStore = (user: User) => !user.is_internal && user.shops_count > 0 && user.orders_count > 0

export type TileFilter = 'online' | 'all' | 'stores' | 'today' | 'ai'
/**
 * `isOfEveryone` makes a tile start from all accounts instead of the owners already narrowed, so
 * segment, search and the chosen sort do not affect it, and team members can appear. `rank`
 * reorders what the tile lets through.
 */
export const TILE_FILTERS: Record<TileFilter, { label: string; test: Test; rank?: Rank; isOfEveryone?: boolean }> = {
  online: { label: 'Онлайн зараз', test: (user) => isOnline(user), isOfEveryone: true },
  all: { label: 'Юзери без internal', test: (user) => !user.is_internal },
  stores: { label: 'З магазином і замовленнями', test: hasStore, rank: (user) => user.orders_count },
  today: {
    label: 'Нові сьогодні',
    // Both sides are Kyiv calendar days, so the day turns at midnight in Kyiv and not in the
    // browser's own zone.
    test: (user) => !user.is_internal && kyivDay(createdAt(user)) === kyivToday(),
  },
  ai: {
    label: 'AI cost · 30д',
    test: (user) => user.ai_cost_30d > 0,
    rank: (user) => user.ai_cost_30d,
    isOfEveryone: true,
  },
}

export const USER_SEGMENTS: Record<string, { label: string; test: Test }> = {
  all: { label: 'Усі', test: () => true },
  active: { label: 'Активні', test: (user) => user.shops_count > 0 },
  inactive: { label: 'Неактивні', test: (user) => !user.shops_count },
  no_shop: { label: 'Без магазину', test: (user) => !user.shops_count },
  shop_no_orders: { label: 'Магазин без замовлень', test: (user) => user.shops_count > 0 && !user.orders_count },
  selling: { label: 'Продають · 30д', test: (user) => user.revenue_30d > 0 },
  profit: { label: 'З прибутком', test: (user, profit) => user.id in profit },
  left: {
    label: 'Пішли',
    // A store without revenue in 30 days counts as left even if its owner came yesterday. One with
    // revenue counts only after more than 14 days away. Being online rules out both.
    test: (user) => hasStore(user) && !isOnline(user) && (!user.revenue_30d || daysAway(user) > 14),
  },
  sleeping: { label: 'Не заходять 7+ днів', test: (user) => user.shops_count > 0 && daysAway(user) > 7 },
}

/**
 * Sorting always puts the largest rank first, so the ascending choices negate theirs.
 * `listedUsers` builds the keys `seen_new` and `seen_old` from `loginOrder`; the Record type would
 * not catch a renamed key, and that order would silently stop working.
 */
export const USER_SORTS: Record<string, { label: string; rank: Rank }> = {
  created_new: { label: 'Реєстрація: нові', rank: createdAt },
  created_old: { label: 'Реєстрація: старі', rank: (user) => -createdAt(user) },
  revenue: { label: 'Виручка · 30д', rank: (user) => user.revenue_30d },
  profit: { label: 'Прибуток · 30д', rank: (user, profit) => profit[user.id]?.profit ?? NEVER },
  margin: { label: 'Маржа', rank: (user, profit) => profit[user.id]?.margin_pct ?? NEVER },
  orders: { label: 'Замовлень · 30д', rank: (user) => user.orders_30d },
  orders_all: { label: 'Замовлень усього', rank: (user) => user.orders_count },
  seen_new: { label: 'Вхід: свіжі', rank: lastActivity },
  seen_old: { label: 'Вхід: давні', rank: (user) => -lastActivity(user) },
  ai: { label: 'AI cost', rank: (user) => user.ai_cost_30d },
  shops: { label: 'Кількість ФОПів', rank: (user) => user.shops_count },
}

/**
 * Maps each order to the one that follows it: none, old, new, and back to none. The keys also
 * serve as the type of `loginOrder`.
 */
export const NEXT_LOGIN_ORDER = { none: 'old', old: 'new', new: 'none' } as const
export const NEXT_REVENUE_ORDER = { none: 'high', high: 'low', low: 'none' } as const

export interface UsersView {
  tile: TileFilter | null
  segment: string
  search: string
  sort: string
  loginOrder: keyof typeof NEXT_LOGIN_ORDER
  revenueOrder: keyof typeof NEXT_REVENUE_ORDER
  /** The owners whose teams are listed. */
  teams: number[]
  /** The row whose figures are open. */
  expandedId: number | null
}
export type SetView = (change: (old: UsersView) => UsersView) => void
export const FIRST_VIEW: UsersView = {
  tile: null,
  segment: 'all',
  search: '',
  sort: '',
  loginOrder: 'none',
  revenueOrder: 'none',
  teams: [],
  expandedId: null,
}

export const ownersAmong = (users: readonly User[]) => users.filter((user) => !user.parent_user_id)

/**
 * Spaces around the text and one leading "#" are dropped, so " #42" finds the account with id 42.
 * The id must match in full: "4" does not find 42 by its id.
 */
function isFound(user: User, search: string): boolean {
  const wanted = search.trim().replace(/^#/, '')
  if (String(user.id) === wanted || isPhoneFound(user.phone, wanted)) return true
  return matches(wanted, user.email, user.full_name)
}

/** A later order decides, and the earlier ones break its ties. */
export function listedUsers(users: readonly User[], profit: ProfitByUser, view: UsersView): User[] {
  // `toSorted` copies, so the caller's array keeps its order, and it is stable, which lets earlier
  // orders survive as tie-breakers. The inner `|| 0` covers a missing figure; the outer one covers
  // NaN, which two equal infinities give when subtracted.
  const ranked = (list: User[], rank: Rank | undefined) =>
    rank ? list.toSorted((one, other) => (rank(other, profit) || 0) - (rank(one, profit) || 0) || 0) : list
  // A segment that is not in the table gives undefined here, so nobody is listed.
  const owners = ownersAmong(users).filter(
    (user) => USER_SEGMENTS[view.segment]?.test(user, profit) && isFound(user, view.search),
  )
  let list = ranked(owners, USER_SORTS[view.sort]?.rank)
  if (view.tile) {
    const { test, rank, isOfEveryone } = TILE_FILTERS[view.tile]
    list = ranked(
      (isOfEveryone ? users : list).filter((user) => test(user, profit)),
      rank,
    )
  }
  // With "none" the key is `seen_none`, which the table lacks, so `ranked` hands the list back as
  // it is.
  list = ranked(list, USER_SORTS[`seen_${view.loginOrder}`]?.rank)
  if (view.revenueOrder === 'none') return list
  return ranked(list, (user) => (view.revenueOrder === 'high' ? user.revenue_30d : -user.revenue_30d))
}

export interface ListedRow {
  user: User
  teamSize: number
  isUnderOwner: boolean
}
/**
 * Members are looked up among all `users`, not in `listed`, so a search that narrows the owners
 * does not thin out an opened team. `teamSize` is counted for closed teams too; member rows carry
 * 0.
 */
export function withTeams(listed: readonly User[], users: readonly User[], openTeams: readonly number[]): ListedRow[] {
  return listed.flatMap((user) => {
    const team = users.filter(({ parent_user_id }) => parent_user_id === user.id)
    // Members follow their owner directly, in the order `users` has them.
    const members = openTeams.includes(user.id) ? team : []
    return [
      { user, teamSize: team.length, isUnderOwner: false },
      ...members.map((member) => ({ user: member, teamSize: 0, isUnderOwner: true })),
    ]
  })
}
