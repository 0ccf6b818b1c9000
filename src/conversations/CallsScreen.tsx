/*
 * Screen of phone calls with two views, a journal and analytics. One filter object drives the
 * journal's query: typed text reaches it after a debounce, the period and kind switches at once,
 * and the journal hands its own changes back through the same function. The page that comes back
 * also feeds the subtitle, the dial pad button and the shortcut to calls that nobody has returned.
 */
import { PhoneMissed } from 'lucide-react'
import { useState } from 'react'
import { formatNumber } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Screen, ScreenHeader, Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { CallsAnalytics } from './calls/CallsAnalytics'
import { CallsJournal } from './calls/CallsJournal'
import { useCallDialogs } from './calls/callDialogs'
import { DialPadButton } from './calls/DialPad'
import { type CallFilter, useCallsPage } from './callsData'
import { useRecordings } from './recordings'
import './calls/calls.css'

const TABS = [
  ['list', 'Список'],
  ['analytics', 'Аналітика'],
] as const
/**
 * The first of each pair goes into filter.period as it is, the second is only its label.
 */
const PERIODS = [
  ['today', 'Сьогодні'],
  ['7', '7 днів'],
  ['30', '30 днів'],
] as const
const KINDS = [
  ['all', 'Усі'],
  ['in', 'Вхідні'],
  ['out', 'Вихідні'],
  ['missed', 'Пропущені'],
  ['unreturned', 'Без передзвону'],
] as const

export default function CallsScreen() {
  const [tab, setTab] = useState<'list' | 'analytics'>('list')
  const [search, setSearch] = useState('')
  const [filter, setFilter] = useState<CallFilter>({ kind: 'all', period: '7', sort: 'desc', q: '', page: 1 })
  // The order of the spread matters: a change goes back to page 1, unless the patch names a page
  // itself, so { page: 3 } ends up as 3. It builds on the filter of this render, so two calls in
  // one event don't add up; put both fields into one patch.
  const change = (patch: Partial<CallFilter>) => setFilter({ ...filter, page: 1, ...patch })
  const q = useDebounced(search.trim())
  // Set during the render, not in an effect, so React starts over before it draws children with
  // the old text. The comparison ends the loop: after the change both sides are equal.
  if (q !== filter.q) change({ q })

  const journal = useCallsPage(filter)
  const recordings = useRecordings()
  const opening = useCallDialogs()
  const page = journal.data

  // The box empties at once, while filter.q keeps the old text until the debounced value follows
  // and the check above passes it on. The period is the caller's: 7 days from the subtitle, 30
  // from the analytics.
  function showUnreturned(period: CallFilter['period']) {
    setTab('list')
    setSearch('')
    change({ kind: 'unreturned', period })
  }
  // Stays undefined until a page is there; the subtitle then says that it is loading, unless the
  // request has failed. The button opens the same 7 days that its number counts.
  const found = page && (
    <>
      Знайдено <b>{formatNumber(page.total, 0)}</b> дзвінків
      {page.unreturned_7d > 0 && (
        <button
          type="button"
          className="calls-unreturned"
          title="Пропущені за 7 днів, яким ще не передзвонили"
          onClick={() => showUnreturned('7')}
        >
          <PhoneMissed size={12} />
          {page.unreturned_7d} без передзвону
        </button>
      )}
    </>
  )

  // The dialogs stand outside the branch of the tabs, so a switch of view doesn't unmount them.
  return (
    <Screen>
      <ScreenHeader title="Дзвінки" subtitle={found ?? (!journal.error && 'Завантаження…')}>
        {page?.connected && <DialPadButton />}
        <GlassSeg size="sm" ariaLabel="Вигляд" options={TABS} value={tab} onChange={setTab} />
      </ScreenHeader>
      {tab === 'analytics' ? (
        <CallsAnalytics onUnreturned={() => showUnreturned('30')} />
      ) : (
        <>
          <Toolbar>
            <SearchBox placeholder="пошук за телефоном, імʼям, менеджером…" value={search} onChange={setSearch} />
            <GlassSeg
              size="sm"
              ariaLabel="Період"
              options={PERIODS}
              value={filter.period}
              onChange={(period) => change({ period })}
            />
            <GlassSeg
              size="sm"
              ariaLabel="Тип дзвінків"
              options={KINDS}
              value={filter.kind}
              onChange={(kind) => change({ kind })}
            />
          </Toolbar>
          <CallsJournal journal={journal} filter={filter} recordings={recordings} opening={opening} onChange={change} />
        </>
      )}
      {opening.dialogs}
    </Screen>
  )
}
