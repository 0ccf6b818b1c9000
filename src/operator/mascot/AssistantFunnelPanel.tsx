/*
 * Shows how newcomers move through the assistant's steps: totals on top, then each step with its
 * share. The panel folds, and both the fold state and the period go into the read. One funnel
 * record is spread into every part, so the list and the table always show the same numbers, in the
 * order the steps arrive.
 */
import { ChartColumn } from 'lucide-react'
import { useIsMobile } from '@/core/useIsMobile'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { Loaded } from '@/ui_kit/Loaded'
import { Fold, useKeptFold } from '../consoleParts'
import type { AssistantFunnel } from '../mascotRecords'
import { useAssistantFunnel } from './mascotData'

/**
 * Whole percents, with 0 for no users instead of a division by zero: 7 of 30 gives 23.
 */
const percentOf = (count: number, users: number) => (users ? Math.round((count / users) * 100) : 0)

function Figures({ users, finished, callbacks, asked, hidden, devices }: AssistantFunnel) {
  // The labels serve as object keys and as React keys, so two figures with one label would become
  // one. They are shown in the order written here. The mobile figure is left out when it is zero
  // or when there is no data on devices.
  const figures = {
    'Новачків з помічником': users,
    'Пройшли все': finished,
    'Заявок на дзвінок': callbacks,
    'Питали в чаті': asked,
    'Тихий режим': hidden,
    ...(devices?.mobile ? { 'З телефона': devices.mobile } : {}),
  }
  return (
    <p className="adm-row adm-wrap">
      {Object.entries(figures).map(([label, count]) => (
        <span key={label} className="adm-chip">
          {label} <b>{count}</b>
        </span>
      ))}
    </p>
  )
}

/**
 * The percentage is of all users in the funnel, not of those who saw the step: with 40 users, 20
 * shown and 10 done it is 25, not 50. The note on those who are stuck appears only above zero.
 */
const StepList = ({ steps, users }: AssistantFunnel) => (
  <ul className="adm-list">
    {steps.map(({ id, label, shown, done, skipped, stuck }) => (
      <li key={id} className="adm-stack">
        <span className="adm-row">
          <b className="adm-grow">{label}</b> {done} · {percentOf(done, users)}%
        </span>
        <ProgressBar pct={percentOf(done, users)} />
        <span className="adm-dim">
          бачили {shown} · пропуск {skipped}
          {stuck > 0 && (
            <>
              {' '}
              · <b data-ink="warning">стоять тут {stuck}</b>
            </>
          )}
        </span>
      </li>
    ))}
  </ul>
)

/**
 * The mobile list's numbers in columns. "Зробили" heads two of them, the bar and the count; only
 * the mapped headings have keys, so the repeated text does not clash.
 */
const StepTable = ({ steps, users }: AssistantFunnel) => (
  <table className="adm-table">
    <thead>
      <tr>
        <th>Крок</th>
        <th className="adm-bar-column">Зробили</th>
        {['Бачили', 'Зробили', 'Пропуск', 'Стоять тут'].map((column) => (
          <th key={column} className="adm-end">
            {column}
          </th>
        ))}
      </tr>
    </thead>
    <tbody>
      {steps.map(({ id, label, shown, done, skipped, stuck }) => (
        <tr key={id}>
          <td>{label}</td>
          <td>
            <ProgressBar pct={percentOf(done, users)} />
          </td>
          <td className="adm-end">{shown}</td>
          <td className="adm-end">
            {done} <span className="adm-dim">· {percentOf(done, users)}%</span>
          </td>
          <td className="adm-end">{skipped}</td>
          <td className="adm-end">{stuck > 0 ? <b data-ink="warning">{stuck}</b> : 0}</td>
        </tr>
      ))}
    </tbody>
  </table>
)

export function AssistantFunnelPanel({ days }: { days: number }) {
  // Must come before the read, which takes isOpen from it.
  const fold = useKeptFold('admin_funnel_collapsed')
  const read = useAssistantFunnel(days, fold.isOpen)
  // Picks a component, not an element, so the funnel can be spread into either. With no users
  // neither is drawn and a sentence stands in their place.
  const Steps = useIsMobile() ? StepList : StepTable
  return (
    <Fold icon={ChartColumn} title="Воронка помічника Блимаша" {...fold}>
      <Loaded read={read}>
        {(funnel) => (
          <>
            <Figures {...funnel} />
            {funnel.users ? <Steps {...funnel} /> : <p className="adm-dim">За цей період помічник ще нікого не вів</p>}
          </>
        )}
      </Loaded>
    </Fold>
  )
}
