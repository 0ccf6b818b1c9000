/*
 * Shows what one user has been doing: AI cost over 30 days, recent AI operations and the latest
 * events. Each of the three parts has its own read keyed by the user id, so one can fail or load
 * while the others are shown. The AI parts fall back to `UnreadBlock`, the events to `Loaded`.
 */
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import type { AiUsageEvent } from '../adminUser'
import type { DrawerProps } from '../consoleActions'
import { AdminLabel, UnreadBlock } from '../consoleParts'
import { fmtDayMonthTime, fmtDaysAgo, fmtUsd } from '../format'
import { Drawer } from './Drawer'
import { useAiCost, useAiEvents, useUserActivity } from './drawerData'

/**
 * Event types missing from this table get the neutral ink through the fallback where it is read.
 */
const EVENT_INKS = { order: 'positive', sync: 'accent', ai: 'warning' }

function AiCostBlock({ userId }: { userId: number }) {
  const read = useAiCost(userId)
  // Renders nothing while loading and a retry message after a failure. Data is checked first, so
  // an answer already on screen stays when a later read fails.
  if (!read.data) return <UnreadBlock read={read} what="витрати на AI" />
  const { total_cost_usd, by_feature, events_count } = read.data
  const features = Object.entries(by_feature)
  // The total turns negative only above 10 dollars; exactly 10 is still positive. Single features
  // are printed with 4 decimals, as the second argument of `fmtUsd` asks.
  return (
    <section className="adm-box adm-stack">
      <div className="adm-row adm-apart">
        <AdminLabel inline>AI cost · 30д</AdminLabel>
        <span className="adm-kpi" data-ink={total_cost_usd > 10 ? 'negative' : 'positive'}>
          {fmtUsd(total_cost_usd)}
        </span>
      </div>
      {features.map(([feature, usd]) => (
        <p key={feature} className="adm-row adm-apart adm-mono">
          {feature} <span>{fmtUsd(usd, 4)}</span>
        </p>
      ))}
      {features.length === 0 && <p>Нема AI-викликів за 30 днів</p>}
      <p className="adm-dim">{events_count} викликів</p>
    </section>
  )
}

function AiOperation({
  created_at,
  feature,
  success,
  model,
  input_tokens,
  output_tokens,
  n_images,
  error,
  cost_usd,
}: AiUsageEvent) {
  // `typeof` keeps a count of 0, which a plain truth test would drop. Counts of 120 and null give
  // "in:120" alone, once the false entry is filtered out below.
  const tokens = [
    typeof input_tokens === 'number' && `in:${input_tokens}`,
    typeof output_tokens === 'number' && `out:${output_tokens}`,
  ]
  // The cost ink has two steps: 0.06 is negative, while 0.05 and 0.03 are warnings. The error is
  // cut to 40 characters to keep the row short, and an empty model name becomes a dash.
  return (
    <li className="adm-row" data-failed={!success || undefined}>
      <span className="adm-dim">{fmtDayMonthTime(created_at)}</span>
      <span className="adm-stack adm-grow">
        <span>
          {feature} {!success && <b data-ink="negative">✕ FAIL</b>}
        </span>
        <span className="adm-dim">
          {dotted(
            model || '—',
            tokens.filter(Boolean).join(' '),
            n_images > 0 && `${n_images} фото`,
            error?.slice(0, 40),
          )}
        </span>
      </span>
      <span className="adm-mono" data-ink={cost_usd > 0.05 ? 'negative' : cost_usd > 0.01 && 'warning'}>
        {fmtUsd(cost_usd, 4)}
      </span>
    </li>
  )
}

function AiOperations({ userId }: { userId: number }) {
  const read = useAiEvents(userId)
  if (!read.data) return <UnreadBlock read={read} what="AI-операції" />
  // With no operations the whole section goes, heading included; the cost block above already says
  // when there were no AI calls.
  if (read.data.items.length === 0) return null
  // The heading prints `count` from the answer, not the number of rows drawn.
  return (
    <section>
      <AdminLabel>AI-операції · 7 днів · {read.data.count} записів</AdminLabel>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: else the keyboard could not scroll it */}
      <ul className="adm-list adm-operations" tabIndex={0}>
        {read.data.items.map((item) => (
          <AiOperation key={item.id} {...item} />
        ))}
      </ul>
    </section>
  )
}

/**
 * A default export, unlike the shared `Drawer` it fills.
 */
export default function UserActivityDrawer({ userId, onClose }: DrawerProps) {
  const read = useUserActivity(userId)
  // The email comes with the events read, so the title is "..." until that read answers; the id in
  // the subtitle is there from the start. The event count also waits for the data, while `Loaded`
  // handles the loading, empty and failed states of the list.
  return (
    <Drawer caption="Активність юзера" title={read.data?.user.email ?? '...'} subtitle={`#${userId}`} onClose={onClose}>
      <AiCostBlock userId={userId} />
      <AiOperations userId={userId} />
      <section>
        <AdminLabel>Останні події {read.data && `(${read.data.events.length})`}</AdminLabel>
        <Loaded read={read} isEmpty={({ events }) => events.length === 0} empty="Нема подій">
          {({ events }) => (
            <ul className="adm-list">
              {events.map(({ id, type, details, created_at }) => (
                <li key={id} className="adm-row">
                  <i className="adm-dot" data-ink={entryOf(EVENT_INKS, type) ?? 'neutral'} />
                  <span className="adm-stack">
                    {details}{' '}
                    <span className="adm-dim">
                      {fmtDaysAgo(created_at)} · {type}
                    </span>
                  </span>
                </li>
              ))}
            </ul>
          )}
        </Loaded>
      </section>
    </Drawer>
  )
}
