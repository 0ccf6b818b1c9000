/*
 * Draws one account of the user list, as a table row on wide screens and as a card on phones. Both
 * forms share the identity block, the account cells and the expandable figures, and both are
 * memoised by comparing their props as JSON. Functions drop out of that JSON, so a new setView or
 * actions alone does not redraw a row: both must keep working when an old one is called. Expansion
 * and open teams live in the shared view, which the rows change through setView.
 */
import { ChevronDown, FlaskConical, Lock, LogIn, MessageCircle } from 'lucide-react'
import { lazy, memo, type ReactNode, startTransition } from 'react'
import { dotted } from '@/core/format'
import type { AdminUserProfitRecord } from '../adminUser'
import type { ConsoleActions } from '../consoleActions'
import { impersonateUser } from '../consoleData'
import { Button, IconButton, UnreadCount } from '../consoleParts'
import { RowActionsMenu } from './RowActionsMenu'
import { AdminNoteField, AiCost, AppInstalledBadge, DeadKeyBadge, RegistrationCell, RevenueCell } from './userCells'
import type { ListedRow, SetView } from './userList'

/**
 * Loaded when a row is first expanded, so the list itself does not wait for it.
 */
const UserMetricsStrip = lazy(() => import('../drawers/UserMetricsStrip'))

/**
 * Data that affects the drawing must survive JSON.stringify. A Map or Set would always come out as
 * {}, and its changes would go unnoticed.
 */
interface Props extends ListedRow {
  profit: AdminUserProfitRecord | undefined
  /**
   * The parent passes 0 when the account has no thread, so the row needs no empty case.
   */
  unread: number
  /** Since when the account has not been seen; null while it is online. */
  away: string | null
  /**
   * Worked out by the parent from the view. Passing the whole view instead would redraw the rows
   * on each letter typed into the search.
   */
  isTeamOpen: boolean
  isExpanded: boolean
  setView: SetView
  actions: ConsoleActions
}

/** Every poll brings new objects, most of them with the old content. */
const isSameRow = (one: Props, other: Props) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Shown only for accounts with a team. The label carries the team size because the visible text is
 * a bare number.
 */
function TeamToggle({ user: { id }, teamSize, isTeamOpen, setView }: Props) {
  const title = isTeamOpen ? 'Згорнути команду' : `Показати команду (${teamSize})`
  // Several teams may be open at once. With [3, 7] open, pressing 7 leaves [3] and pressing 9
  // gives [3, 7, 9]. The list is copied rather than changed in place, because React compares state
  // by reference.
  const toggle = () =>
    setView((old) => ({ ...old, teams: isTeamOpen ? old.teams.filter((one) => one !== id) : [...old.teams, id] }))
  return (
    <button
      type="button"
      className="adm-chip"
      title={title}
      aria-label={title}
      aria-expanded={isTeamOpen}
      onClick={toggle}
    >
      <ChevronDown size={12} className="adm-chevron" aria-hidden /> {teamSize}
    </button>
  )
}

/**
 * Takes the row as one object, so that it can be passed on to TeamToggle whole; children are the
 * lines under the email, which differ between table and card.
 */
function Identity({ row, children }: { row: Props; children: ReactNode }) {
  const { user, isUnderOwner, isExpanded, setView } = row
  // The view holds a single expandedId, so opening one row folds the one open before. The
  // transition keeps the list on screen while the figures' bundle loads.
  const toggle = () => startTransition(() => setView((old) => ({ ...old, expandedId: isExpanded ? null : user.id })))
  return (
    <div className="adm-stack adm-identity">
      <span className="adm-row adm-wrap">
        <button
          type="button"
          className="adm-bare"
          title="Бізнес-метрики юзера"
          aria-expanded={isExpanded}
          onClick={toggle}
        >
          {isUnderOwner && '↳ '}
          {user.email}
        </button>
        {row.teamSize > 0 && <TeamToggle {...row} />}
        {isUnderOwner && (
          <span className="adm-chip" title="Працівник власника акаунта">
            субакаунт
          </span>
        )}
        {user.is_internal && (
          <span className="adm-chip" data-ink="warning" title="Внутрішній акаунт: команда або тести">
            <FlaskConical size={11} aria-hidden /> internal
          </span>
        )}
        {user.admin_block_note && (
          <span className="adm-chip" data-ink="negative" title={user.admin_block_note}>
            <Lock size={11} aria-hidden /> заблоковано
          </span>
        )}
      </span>
      {children}
    </div>
  )
}

/**
 * The short figures under an expanded row, with a way on to the full metrics drawer for the same
 * user.
 */
const Figures = ({ user, actions }: Props) => (
  <UserMetricsStrip userId={user.id} onOpenFull={() => actions.openDrawer('metrics', user.id)} />
)

/**
 * Returns a second table row for the figures when expanded. Its colSpan of 8 matches the eight
 * cells above and the eight headings in UsersTable, so a new column has to be added in all three
 * places. The away text comes in finished, so passing time changes a prop and gets through the
 * memo; null means online and shows the green mark instead. Signing in as the user is not offered
 * for a superadmin.
 */
export const UserTableRow = memo(function UserTableRow(row: Props) {
  const { user, profit, unread, away, isUnderOwner, isExpanded, actions } = row
  return (
    <>
      <tr className="adm-user" data-member={isUnderOwner || undefined} data-expanded={isExpanded || undefined}>
        <td>
          <Identity row={row}>
            <span className="adm-dim">{dotted(user.full_name, user.phone)}</span>
            <span className="adm-dim adm-mono">
              {dotted(`#${user.id}`, user.is_superadmin && 'superadmin', user.clerk_id && 'Clerk')}
            </span>
          </Identity>
        </td>
        <td>
          <RegistrationCell user={user} />
        </td>
        <td className="adm-shops">
          <span className="adm-row">
            {user.shops_count} <AppInstalledBadge user={user} />
          </span>
          <DeadKeyBadge user={user} />
        </td>
        <td className="adm-end">
          <RevenueCell user={user} profit={profit} />
        </td>
        <td className="adm-end">{user.ai_cost_30d > 0 ? <AiCost usd={user.ai_cost_30d} /> : '—'}</td>
        <td className="adm-seen">
          {away ?? (
            <span data-ink="positive">
              <i className="adm-dot" /> зараз
            </span>
          )}
        </td>
        <td className="adm-note">
          <AdminNoteField user={user} />
        </td>
        <td>
          <span className="adm-row adm-actions">
            <Button
              className="adm-act"
              icon={MessageCircle}
              title={`Чат з ${user.email}`}
              onClick={() => actions.openChat(user.id)}
            >
              Чат <UnreadCount count={unread} />
            </Button>
            {!user.is_superadmin && (
              <Button
                className="adm-act"
                icon={LogIn}
                title={`Зайти як ${user.email}`}
                onClick={() => impersonateUser(user)}
              >
                Увійти
              </Button>
            )}
            <RowActionsMenu user={user} actions={actions} />
          </span>
        </td>
      </tr>
      {isExpanded && (
        <tr>
          <td colSpan={8}>
            <Figures {...row} />
          </td>
        </tr>
      )}
    </>
  )
}, isSameRow)

/**
 * Carries the same actions as the table row in less space. Registration, revenue and last visit
 * are left out here, so profit and away go unused, yet a change in either still redraws the card
 * because the comparison covers the whole props.
 */
export const UserCardRow = memo(function UserCardRow(row: Props) {
  const { user, unread, isUnderOwner, isExpanded, actions } = row
  return (
    <li className="adm-stack adm-user" data-member={isUnderOwner || undefined}>
      <Identity row={row}>
        <span className="adm-dim adm-cut">
          {dotted(user.full_name, user.phone, `#${user.id}`, user.is_superadmin && 'superadmin')}
        </span>
      </Identity>
      <div className="adm-row">
        <span className="adm-row adm-wrap adm-grow">
          {user.shops_count} ФОП <AppInstalledBadge user={user} /> <DeadKeyBadge user={user} />
          {user.ai_cost_30d > 0 && <AiCost usd={user.ai_cost_30d} />}
        </span>
        <IconButton
          icon={MessageCircle}
          title="Чат"
          data-ink={unread > 0 && 'accent'}
          onClick={() => actions.openChat(user.id)}
        >
          <UnreadCount count={unread} />
        </IconButton>
        {!user.is_superadmin && (
          <IconButton icon={LogIn} title={`Зайти як ${user.email}`} onClick={() => impersonateUser(user)} />
        )}
        <RowActionsMenu user={user} actions={actions} />
      </div>
      <AdminNoteField user={user} />
      {isExpanded && <Figures {...row} />}
    </li>
  )
}, isSameRow)
