/*
 * Draws the cells and badges of one account in the users table, each from the user record it is
 * given. The badges and figures are plain functions of that record, and the profit line also needs
 * a profit record that may be absent. The note field is the one part with state: `useNoteField`
 * runs it, reading and saving through the account data functions.
 */
import { KeyRound, Smartphone } from 'lucide-react'
import { formatUah } from '@/core/format'
import { channelLabel } from '@/core/vocab/channels'
import { TextConflict } from '@/ui_kit/TextConflict'
import type { AdminUserProfitRecord, AdminUserRecord } from '../adminUser'
import { fmtClock, fmtDayMonth, fmtDaysAgo, fmtShortDate, fmtUsd } from '../format'
import { aiCostTone } from '../labels'
import { NOTE_NOT_SAVED, useNoteField } from '../useNoteField'
import { readUserNote, saveUserNote } from './accountData'

type OfUser = { user: AdminUserRecord }

/**
 * Two dead keys on one market give a single name in the chip, because the labels pass through a
 * Set, but two lines in the tooltip. A key without `since` shows "?" in place of the time.
 */
export function DeadKeyBadge({ user: { dead_tokens } }: OfUser) {
  if (dead_tokens.length === 0) return null
  const markets = new Set(dead_tokens.map(({ mkt }) => channelLabel(mkt)))
  const lines = dead_tokens.map(
    ({ mkt, shop, since }) =>
      `${channelLabel(mkt)} · ${shop} · з ${since ? `${fmtDayMonth(since)}, ${fmtClock(since)}` : '?'}`,
  )
  return (
    <span
      className="adm-chip"
      data-ink="negative"
      title={['Ключ не діє — замовлення не синхронізуються:', ...lines].join('\n')}
    >
      <KeyRound size={11} aria-hidden /> ключ {[...markets].join(', ')} ✕
    </span>
  )
}

/**
 * An empty list joins to an empty text, which selects the "not installed" title and turns
 * `data-installed` off. Each platform other than "ios" is worded as Android.
 */
export function AppInstalledBadge({ user: { app_platforms } }: OfUser) {
  const platforms = app_platforms.map((platform) => (platform === 'ios' ? 'iPhone' : 'Android')).join(', ')
  const title = platforms ? `Застосунок встановлено: ${platforms}` : 'Застосунок не встановлено'
  return (
    <span className="adm-app" role="img" title={title} aria-label={title} data-installed={Boolean(platforms)}>
      <Smartphone size={14} />
    </span>
  )
}

/**
 * Needs `account_days` above 0, which the caller checks before it divides. 1 day of 2 is 0.5, so
 * positive; 1 of 3 falls below half with a single visit, so negative; 3 of 10 is neutral. Accounts
 * younger than 3 days never turn negative.
 */
function visitsInk({ active_days, account_days }: AdminUserRecord) {
  if (active_days / account_days >= 0.5) return 'positive'
  return active_days <= 1 && account_days >= 3 ? 'negative' : 'neutral'
}

/**
 * `|| undefined` removes `data-outlined` altogether, since React would write a false data
 * attribute out as the text "false". The visits line is left out while `account_days` is 0.
 */
export const RegistrationCell = ({ user }: OfUser) => (
  <div className="adm-stack adm-registration">
    <span>
      Реєстр. {fmtShortDate(user.created_at)} {fmtClock(user.created_at)}
      <span className="adm-dim"> · {fmtDaysAgo(user.created_at)}</span>
    </span>
    <span className="adm-row adm-wrap">
      {user.signup_src && (
        <span
          className="adm-chip"
          data-outlined={user.signup_src === 'напряму' || undefined}
          title="Джерело реєстрації (UTM з реклами, реферал або напряму)"
        >
          {user.signup_src}
        </span>
      )}
      {user.account_days > 0 && (
        <span data-ink={visitsInk(user)} title="Скільки різних днів заходив у Kordyx з дня реєстрації">
          заходив {user.active_days} з {user.account_days} дн
        </span>
      )}
    </span>
  </div>
)

/**
 * Coverage of 94 adds the share of revenue with a known cost to both the line and the tooltip; 95
 * or more, or null, shows the margin alone. A profit of exactly 0 takes the positive ink.
 */
function ProfitLine({ profit, margin_pct, coverage_pct }: AdminUserProfitRecord) {
  const isPartial = typeof coverage_pct === 'number' && coverage_pct < 95
  const title = `Прибуток за 30 днів (виконані замовлення, мінус комісія, утримання й собівартість). Маржа ${margin_pct}% від виручки з собівартістю`
  return (
    <span
      className="adm-dim"
      data-ink={profit < 0 ? 'negative' : 'positive'}
      title={isPartial ? `${title}; собівартість заповнена для ${coverage_pct}% виручки` : title}
    >
      {formatUah(profit)} · {margin_pct}%
      {isPartial && <span className="adm-dim adm-coverage"> · собів. {coverage_pct}%</span>}
    </span>
  )
}

/**
 * Without revenue in the 30 days a dash replaces the whole cell, the order count and profit
 * included. With revenue but no profit record, only the profit line is missing.
 */
export const RevenueCell = ({ user, profit }: OfUser & { profit: AdminUserProfitRecord | undefined }) =>
  user.revenue_30d > 0 ? (
    <div className="adm-stack">
      <b>{formatUah(user.revenue_30d)}</b>
      <span className="adm-dim">{user.orders_30d} замовл.</span>
      {profit && <ProfitLine {...profit} />}
    </div>
  ) : (
    '—'
  )

export const AiCost = ({ usd }: { usd: number }) => <b data-ink={aiCostTone(usd) ?? 'neutral'}>{fmtUsd(usd)}</b>

/**
 * The key carries the user id, so each account has a note of its own in the hook. The hook gets a
 * way to read the stored note as well as to save it, and returns `conflict` as the ready props of
 * `TextConflict`.
 */
export function AdminNoteField({ user }: OfUser) {
  const { field, hasFailed, conflict } = useNoteField(`account:${user.id}`, user.admin_note, {
    read: () => readUserNote(user.id),
    save: (text) => saveUserNote(user.id, text),
  })
  return (
    <>
      <textarea
        className="lg-input adm-in adm-growing"
        rows={1}
        placeholder="Замітка…"
        aria-label={`Замітка про ${user.email}`}
        {...field}
      />
      {conflict && <TextConflict {...conflict} />}
      {hasFailed && (
        <p className="adm-dim" data-ink="negative" role="alert">
          {NOTE_NOT_SAVED}
        </p>
      )}
    </>
  )
}
