/*
 * Shows the searchable, filterable and sortable list of accounts. The parent owns the view, and
 * each control here sends a partial change that is merged into it. On every render the list is
 * worked out again from that view: accounts are filtered and sorted, opened teams are put in, and
 * each entry becomes a table row or a phone card. Users, profit and threads load separately, so
 * the list can appear before the money and unread figures do.
 */
import { Clock, RefreshCw, X } from 'lucide-react'
import type { ReactNode, Ref } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import { Loaded } from '@/ui_kit/Loaded'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import type { AdminUserRecord, ProfitByUser } from '../adminUser'
import type { ConsoleActions } from '../consoleActions'
import type { AdminRead } from '../consoleData'
import { Button, PillToggles } from '../consoleParts'
import { fmtDaysAgo, isOnline } from '../format'
import type { SupportThreadRecord } from '../supportThread'
import { refreshUsers } from './accountData'
import { UserCardRow, UserTableRow } from './UserRows'
import {
  listedUsers,
  NEXT_LOGIN_ORDER,
  NEXT_REVENUE_ORDER,
  ownersAmong,
  type SetView,
  TILE_FILTERS,
  USER_SEGMENTS,
  USER_SORTS,
  type UsersView,
  withTeams,
} from './userList'
import './accounts.css'

/**
 * AdminTab passes these through unchanged, so they are also most of its own props.
 */
export interface UsersCardProps {
  users: AdminRead<{ users: AdminUserRecord[] }>
  profit: ProfitByUser | undefined
  threads: SupportThreadRecord[] | undefined
  view: UsersView
  setView: SetView
  actions: ConsoleActions
}
/**
 * Toolbar and table get only the view and a way to change part of it, not the setter itself.
 */
interface ViewProps {
  view: UsersView
  change: (change: Partial<UsersView>) => void
}

/**
 * Profit falls back to an empty object, so lookups by id give undefined until it arrives and the
 * rows can be drawn without it.
 */
export function UsersCard({
  ref,
  users,
  profit = {},
  threads,
  view,
  setView,
  actions,
}: UsersCardProps & { ref: Ref<HTMLElement> }) {
  const isMobile = useIsMobile()
  const everyone = users.data?.users ?? []
  const owners = ownersAmong(everyone)
  const listed = listedUsers(everyone, profit, view)
  // Team members are counted only with no tile and the "all" segment: 50 accounts with 42 owners
  // give 8. In other views the number is 0, which also drops the suffix from the heading.
  const members = !view.tile && view.segment === 'all' ? everyone.length - owners.length : 0
  const membersText = isMobile ? ` +${members} суб.` : ` + ${members} субакаунтів`
  // Looks up unread counts by user id without searching the threads for each row. With no threads
  // yet the map is empty, and each row falls back to 0.
  const unread = new Map(threads?.map((thread) => [thread.user_id, thread.unread]))
  // Merges into the latest view, so two changes made in one go do not overwrite each other's
  // fields.
  const change: ViewProps['change'] = (part) => setView((old) => ({ ...old, ...part }))

  const Row = isMobile ? UserCardRow : UserTableRow
  // The key holds isUnderOwner as well as the id, so an account listed on its own and again under
  // its owner would still have two distinct keys.
  const rows = withTeams(listed, everyone, view.teams).map((row) => {
    // The last visit falls back to the last login when no visit is recorded. It becomes text only
    // for accounts that are offline.
    const { id, last_seen_at, last_login_at } = row.user
    return (
      <Row
        key={`${id} ${row.isUnderOwner}`}
        {...row}
        profit={profit[id]}
        unread={unread.get(id) ?? 0}
        away={isOnline(row.user) ? null : fmtDaysAgo(last_seen_at ?? last_login_at)}
        isTeamOpen={view.teams.includes(id)}
        isExpanded={view.expandedId === id}
        setView={setView}
        actions={actions}
      />
    )
  })
  // Counts cover owners only and ignore the search and the tile, so they stay the same while
  // somebody types. Before the users arrive the count is undefined and the label stands alone,
  // while an empty segment shows 0.
  const segments = Object.entries(USER_SEGMENTS).map(([key, { label, test }]) => {
    const count = users.data && owners.filter((user) => test(user, profit)).length
    return [
      key,
      <>
        {label} <span className="adm-dim">{count}</span>
      </>,
    ] as const
  })

  return (
    <section ref={ref} className="kx-card adm-card adm-users" aria-label="Юзери">
      <header className="adm-row adm-wrap">
        <h2 className="adm-title">Юзери {users.data && `(${listed.length}${members ? membersText : ''})`}</h2>
        {view.tile && (
          <button
            type="button"
            className="adm-chip"
            data-ink="accent"
            title="Зняти фільтр"
            onClick={() => change({ tile: null })}
          >
            {TILE_FILTERS[view.tile].label} <X size={12} aria-hidden />
          </button>
        )}
        <UsersToolbar view={view} change={change} />
      </header>
      <PillToggles options={segments} value={view.segment} onChange={(segment) => change({ segment })} />
      <Loaded read={users} isEmpty={() => rows.length === 0} empty="Нікого не знайдено">
        {() =>
          isMobile ? (
            <ul className="adm-list">{rows}</ul>
          ) : (
            <UsersTable view={view} change={change}>
              {rows}
            </UsersTable>
          )
        }
      </Loaded>
    </section>
  )
}

/**
 * The first text is for wide screens and the second, shorter one for phones; the keys are the
 * values of loginOrder.
 */
const LOGIN_LABELS = {
  none: ['Вхід', 'Вхід'],
  old: ['Вхід: давні спершу', 'Давні'],
  new: ['Вхід: свіжі спершу', 'Свіжі'],
}

/**
 * Picking a sort from the list turns both column orders off, so that the new choice is not mixed
 * with an older one. The login button steps through its orders by the NEXT_LOGIN_ORDER map, from
 * any state to the next. On phones the refresh button keeps only its icon.
 */
function UsersToolbar({ view, change }: ViewProps) {
  const isMobile = useIsMobile()
  return (
    <Toolbar>
      <SearchBox
        placeholder="Пошук: email, імʼя, телефон, #id"
        value={view.search}
        onChange={(search) => change({ search })}
      />
      <select
        className="lg-input"
        aria-label="Сортування"
        title="Сортування"
        value={view.sort}
        onChange={({ target }) => change({ sort: target.value, loginOrder: 'none', revenueOrder: 'none' })}
      >
        <option value="">Сортування: як є</option>
        {Object.entries(USER_SORTS).map(([key, { label }]) => (
          <option key={key} value={key}>
            {label}
          </option>
        ))}
      </select>
      <Button
        icon={Clock}
        title="Сортувати за останнім входом"
        isOn={view.loginOrder !== 'none'}
        onClick={() => change({ loginOrder: NEXT_LOGIN_ORDER[view.loginOrder] })}
      >
        {LOGIN_LABELS[view.loginOrder][isMobile ? 1 : 0]}
      </Button>
      <Button icon={isMobile ? RefreshCw : undefined} title="Оновити" onClick={refreshUsers}>
        {!isMobile && 'Оновити'}
      </Button>
    </Toolbar>
  )
}

/**
 * Keyed by revenueOrder: the arrow down stands for larger sums first. LOGIN_MARKS does the same
 * for loginOrder, with a word beside the arrow.
 */
const REVENUE_MARKS = { none: '⇅', high: '↓', low: '↑' }
const LOGIN_MARKS = { none: '⇅', old: '↑ давні', new: '↓ свіжі' }

/**
 * Only two columns sort, and each heading switches the other's order off, so they do not compete.
 * The next order comes from a map: a heading press moves one step along the cycle named in its
 * title and ends at unsorted. Headings must keep the same number and order as the cells of
 * UserTableRow.
 */
const UsersTable = ({ view: { loginOrder, revenueOrder }, change, children }: ViewProps & { children: ReactNode }) => (
  <div className="adm-scroll">
    <table className="adm-table">
      <thead>
        <tr>
          <th>Email</th>
          <th>Реєстрація</th>
          <th className="adm-shops">ФОП</th>
          <th className="adm-end">
            <button
              type="button"
              className="adm-bare"
              data-ink={revenueOrder !== 'none' && 'accent'}
              title="Виручка клієнта за 30 днів без скасованих. Сортувати: більша → менша → без сортування"
              onClick={() => change({ loginOrder: 'none', revenueOrder: NEXT_REVENUE_ORDER[revenueOrder] })}
            >
              Виручка · 30д {REVENUE_MARKS[revenueOrder]}
            </button>
          </th>
          <th className="adm-end">AI</th>
          <th>
            <button
              type="button"
              className="adm-bare"
              data-ink={loginOrder !== 'none' && 'accent'}
              title="Сортувати: найдавніший вхід → найсвіжіший → без сортування"
              onClick={() => change({ revenueOrder: 'none', loginOrder: NEXT_LOGIN_ORDER[loginOrder] })}
            >
              Вхід {LOGIN_MARKS[loginOrder]}
            </button>
          </th>
          <th>Замітка</th>
          <th aria-label="Дії" />
        </tr>
      </thead>
      <tbody>{children}</tbody>
    </table>
  </div>
)
