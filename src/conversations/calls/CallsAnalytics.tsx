/*
 * Shows the call figures of a chosen period: a row of tiles, a chart by hour and a table of
 * managers. The period is the one piece of state here; changing it changes the argument of
 * useCallsAnalytics, and the record that comes back feeds all three parts. Loaded stands between
 * the read and the parts, so they are written for a record that has calls in it. The small
 * formatters are shared by the tiles, the table and the phone layout, which keeps the same figure
 * written alike in each.
 */
import { ChartColumn } from 'lucide-react'
import { useState } from 'react'
import { formatNumber, formatUah } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { formatCallDuration } from '@/core/vocab/calls'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { EmptyState } from '@/ui_kit/EmptyState'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { KpiCard, type KpiCardProps } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Toolbar } from '@/ui_kit/Screen'
import { type CallsAnalyticsRecord, formatMinutes, type ManagerCalls, NO_TELEPHONY_TEXT } from '../call'
import { useCallsAnalytics } from '../callsData'
import { CallsByHourChart } from './CallsByHourChart'

/**
 * The constant tuple keeps the keys as the literals '7', '30' and '90', which is what lets setDays
 * take the chosen option without a cast.
 */
const PERIODS = [
  ['7', '7 днів'],
  ['30', '30 днів'],
  ['90', '90 днів'],
] as const

const whole = (count: number) => formatNumber(count, 0)
/**
 * Null is an average that does not exist and becomes a dash; 0 is a real duration and still goes
 * to the formatter.
 */
const duration = (seconds: number | null) => (seconds === null ? '—' : formatCallDuration(seconds))
/**
 * At zero the colour is undefined, so the tile keeps its ordinary one and red stands for something
 * that needs attention.
 */
const redIf = (count: number) => (count > 0 ? 'var(--negative)' : undefined)

export function CallsAnalytics({ onUnreturned }: { onUnreturned: () => void }) {
  const [days, setDays] = useState<'7' | '30' | '90'>('30')
  const read = useCallsAnalytics(days)
  // A total of zero has two causes, and this text tells them apart: telephony is connected but
  // nobody called, or there is no telephony to count.
  const none = read.data?.connected ? 'За цей період дзвінків немає' : NO_TELEPHONY_TEXT
  return (
    <>
      <Toolbar>
        <GlassSeg size="sm" ariaLabel="Період" options={PERIODS} value={days} onChange={setDays} />
      </Toolbar>
      <Loaded
        read={read}
        failedText="Не вдалося завантажити аналітику"
        isEmpty={({ total }) => !total}
        empty={<EmptyState icon={ChartColumn} title={none} />}
      >
        {(figures) => (
          <>
            <div className="calls-figures" aria-busy={read.isStale}>
              {tilesOf(figures, onUnreturned).map((tile) => (
                <KpiCard key={String(tile.label)} size="sm" {...tile} />
              ))}
            </div>
            <div className="calls-panels" aria-busy={read.isStale}>
              <Panel title="Коли дзвонять і коли пропускаєте" hint="Вхідні дзвінки за годинами доби (київський час)">
                <CallsByHourChart hours={figures.hours} />
              </Panel>
              <Managers managers={figures.managers} />
            </div>
          </>
        )}
      </Loaded>
    </>
  )
}

/**
 * Turns the record into tiles in the order they appear. The caller uses each label as the React
 * key, so no two tiles may share one.
 */
function tilesOf(figures: CallsAnalyticsRecord, onUnreturned: () => void): KpiCardProps[] {
  const { total, incoming, outgoing, missed, unreturned, callbacks, conversion } = figures
  // Built each time but placed in a tile only when some calls are unreturned; otherwise that tile
  // says that everybody was called back.
  const showList = (
    <button type="button" className="kx-op-link" onClick={onUnreturned}>
      Показати список
    </button>
  )
  // Null figures become dashes here, whereas counts of zero are printed. The sub-line of the
  // callback tile depends on the number of callbacks and not on the median, so with none it says
  // that there were none yet.
  return [
    { label: 'Усього дзвінків', value: whole(total), sub: `${whole(incoming)} вхідних · ${whole(outgoing)} вихідних` },
    { label: 'Пропущені', value: whole(missed), valueColor: redIf(missed), sub: `${figures.missed_pct}% вхідних` },
    {
      label: 'Без передзвону',
      value: whole(unreturned),
      valueColor: redIf(unreturned),
      sub: unreturned > 0 ? showList : 'усім передзвонили',
    },
    {
      label: 'Час до передзвону',
      value: formatMinutes(figures.callback_median_min),
      sub: callbacks > 0 ? `медіана, ${whole(callbacks)} передзвонів` : 'ще не було',
    },
    { label: 'Очікування відповіді', value: duration(figures.avg_wait_sec), sub: 'у середньому, вхідні' },
    { label: 'Тривалість розмови', value: duration(figures.avg_talk_sec), sub: 'у середньому' },
    {
      label: 'Дзвінок → замовлення',
      value: `${conversion.pct}%`,
      valueColor: conversion.converted > 0 ? 'var(--positive)' : undefined,
      sub: `${whole(conversion.converted)} з ${whole(conversion.answered_in)} прийнятих вхідних`,
    },
    {
      label: 'Виручка з дзвінків',
      value: conversion.revenue === null ? '—' : formatUah(conversion.revenue),
      sub: `${whole(conversion.orders)} замовл. протягом 48 год`,
    },
  ]
}

/**
 * Rounds to whole minutes: 90 seconds give 2, and 29 seconds give 0, so a manager with short talks
 * may show 0 beside answered calls.
 */
const minutesOf = ({ talk_sec }: ManagerCalls) => whole(Math.round(talk_sec / 60))
/**
 * The kind sets the colour through data-kind and is left off at zero, so a column of zeros stays
 * quiet.
 */
const Count = ({ count, kind, unit = '' }: { count: number; kind: 'missed' | 'in'; unit?: string }) => (
  <span className="call-kind" data-kind={count > 0 ? kind : undefined}>
    {whole(count)} {unit}
  </span>
)
/**
 * An empty key marks the row of calls that nobody took, and its name is set in small type instead
 * of bold. The extension is not repeated when the name is that same "вн. …" text.
 */
function managerName({ key: own, name, internal_number }: ManagerCalls) {
  const extension = internal_number && `вн. ${internal_number}`
  return (
    <span>
      {own ? <b>{name}</b> : <small>{name}</small>} {extension !== name && <small>{extension}</small>}
    </span>
  )
}

/**
 * A cell gets the whole row, which is why managerName and minutesOf can be passed as they are.
 */
const COLUMNS: Column<ManagerCalls>[] = [
  { key: 'name', title: 'Менеджер', cell: managerName },
  { key: 'calls', title: 'Дзвінків', align: 'right', cell: ({ calls }) => whole(calls) },
  { key: 'answered', title: 'З розмовою', align: 'right', cell: ({ answered }) => whole(answered) },
  { key: 'missed', title: 'Пропущено', align: 'right', cell: ({ missed }) => <Count count={missed} kind="missed" /> },
  { key: 'talk', title: 'Розмови, хв', align: 'right', cell: minutesOf },
  { key: 'average', title: 'Середня розмова', align: 'right', cell: ({ avg_talk_sec }) => duration(avg_talk_sec) },
  {
    key: 'orders',
    title: 'Замовлень',
    align: 'right',
    // Here "in" is borrowed for its colour and says nothing about the direction of the calls.
    cell: ({ conversions }) => <Count count={conversions} kind="in" />,
  },
]

/**
 * On a phone the table gives way to one line per manager, which leaves out the extension and the
 * average talk and shows missed calls and orders when there are some. Both layouts key rows by the
 * manager's key, so it has to be unique, the empty one included. A change to a column usually
 * needs its twin in the phone layout.
 */
function Managers({ managers }: { managers: ManagerCalls[] }) {
  const isMobile = useIsMobile()
  return (
    <Panel title="Менеджери" className="calls-managers" isFlush={!isMobile}>
      {isMobile ? (
        managers.map((manager) => (
          <div key={manager.key} className="calls-manager">
            <b>{manager.name}</b>
            <span>{whole(manager.calls)} дзв.</span>
            <span>{whole(manager.answered)} з розмовою</span>
            {manager.missed > 0 && <Count count={manager.missed} kind="missed" unit="пропущ." />}
            <span>{minutesOf(manager)} хв</span>
            {manager.conversions > 0 && <Count count={manager.conversions} kind="in" unit="замовл." />}
          </div>
        ))
      ) : (
        <DataTable label="Менеджери" columns={COLUMNS} rows={managers} rowKey={({ key }) => key} />
      )}
      <p className="kx-hint">
        Менеджер — за внутрішнім номером Binotel. Пропущені без внутрішнього номера — у рядку «Без менеджера».
        Замовлення — не скасовані, з номера покупця протягом 48 год після прийнятого дзвінка.
      </p>
    </Panel>
  )
}
