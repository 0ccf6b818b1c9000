/*
 * Switches between the assistant's conversations, accounts and funnel for one shared period, and
 * opens a user card over any of them. The tab holds the mode, the period and the open card's id,
 * and passes the period down and takes clicked ids back. Search and status belong to Chats alone,
 * so they start afresh each time that mode is entered.
 */
import { useState } from 'react'
import { useDebounced } from '@/core/useDebounced'
import { useIsMobile } from '@/core/useIsMobile'
import { Loaded } from '@/ui_kit/Loaded'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { PillToggles } from '../consoleParts'
import { MetricTile } from '../MetricTile'
import { AssistantAccounts } from './AssistantAccounts'
import { AssistantConversations } from './AssistantConversations'
import { AssistantFunnelPanel } from './AssistantFunnelPanel'
import { AssistantUserCard } from './AssistantUserCard'
import { useAssistantChats } from './mascotData'
import './mascot.css'

const MODES = [
  ['chats', 'Розмови'],
  ['accounts', 'Акаунти'],
  ['funnel', 'Воронка'],
] as const
/**
 * Each number becomes a pair such as [7, "7 дн"], and as const keeps it typed as a pair rather
 * than a mixed array.
 */
const PERIODS = [7, 30, 90].map((days) => [days, `${days} дн`] as const)
/**
 * The empty key is the choice that names no status, and it is where Chats starts.
 */
const STATUSES = [
  ['', 'Усі'],
  ['fallback', 'Без відповіді'],
  ['escalate', 'Покликав людину'],
] as const

function Chats({ days, onAccount }: { days: number; onAccount: (id: number) => void }) {
  const isMobile = useIsMobile()
  const [status, setStatus] = useState('')
  const [search, setSearch] = useState('')
  // The search text is trimmed first, so a space at its end changes nothing, and then debounced,
  // so typing does not start a read for each letter. Status and period are not delayed.
  const read = useAssistantChats(days, status, useDebounced(search.trim(), 350))
  // The defaults hold until the data is there: dashes for the totals and zeros for the two
  // statuses. The zeros keep those tiles without ink, and their values test read.data separately
  // to show a dash instead of a false 0.
  const { total = '—', users = '—', by_status: { fallback, escalate } = { fallback: 0, escalate: 0 } } = read.data ?? {}
  return (
    <>
      <div className="adm-metrics adm-mascot-tiles">
        <MetricTile label="Питань" value={total} />
        <MetricTile label={isMobile ? 'Клієнтів' : 'Клієнтів питало'} value={users} />
        <MetricTile
          label={isMobile ? 'Без відп.' : 'Без відповіді'}
          value={read.data ? fallback : '—'}
          ink={fallback ? 'warning' : undefined}
        />
        <MetricTile
          label={isMobile ? 'Людину' : 'Покликав людину'}
          value={read.data ? escalate : '—'}
          ink={escalate ? 'negative' : undefined}
        />
      </div>
      <Toolbar className="adm-mascot-search">
        <SearchBox placeholder="Пошук у питаннях і відповідях…" value={search} onChange={setSearch} />
        <PillToggles options={STATUSES} value={status} onChange={setStatus} />
      </Toolbar>
      <Loaded read={read} isEmpty={({ items }) => items.length === 0} empty="За цей період Блимашу ще нічого не писали">
        {({ items }) => <AssistantConversations items={items} onAccount={onAccount} />}
      </Loaded>
    </>
  )
}

export default function AssistantTab({ onUserClick }: { onUserClick: (id: number) => void }) {
  const [mode, setMode] = useState('chats')
  const [days, setDays] = useState(30)
  // Kept beside the mode and not within it, so changing the mode does not close the card. It is
  // compared with null because a plain truth test would also refuse an id of 0.
  const [cardId, setCardId] = useState<number | null>(null)
  return (
    <>
      <Toolbar>
        <PillToggles options={MODES} value={mode} onChange={setMode} />
        <PillToggles options={PERIODS} value={days} onChange={setDays} />
      </Toolbar>
      {mode === 'chats' && <Chats days={days} onAccount={setCardId} />}
      {mode === 'accounts' && <AssistantAccounts days={days} onAccount={setCardId} />}
      {mode === 'funnel' && <AssistantFunnelPanel days={days} />}
      {cardId !== null && <AssistantUserCard uid={cardId} onClose={() => setCardId(null)} onOpenUser={onUserClick} />}
    </>
  )
}
