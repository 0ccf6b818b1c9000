/*
 * Tells on the overview what waits for the user: first the shops whose keys have ended, then a
 * card that unfolds into one row for each kind of waiting work. useAttentionCounts and the
 * counters of the phone context give the numbers, attentionItems turns them into rows, and a tap
 * on a row sets what its tab shows before opening that tab. The two parts are independent, so the
 * notice on keys does not wait for the counts.
 */
import { BellRing, ChevronRight } from 'lucide-react'
import { refreshKeys } from '@/core/api/reads'
import { dotted } from '@/core/format'
import { useShops } from '@/core/shop'
import { Waiting } from '../controls'
import { usePhone } from '../main/phoneContext'
import { useStoredFlag } from '../main/useStoredFlag'
import { haptic } from '../native'
import { ALL_CHATS, marketplaceLabel } from '../vocab'
import { type AttentionTarget, attentionItems, attentionSummary } from './attention'
import { useAttentionCounts } from './overviewData'

export function AttentionList() {
  return (
    <>
      <EndedKeys />
      <Counted />
    </>
  )
}

/** No order comes from there any more, so nothing else would tell of it. */
function EndedKeys() {
  const { entry, perm } = usePhone()
  const { shops = [] } = useShops()
  // Without an entry.id the comparison is of id with itself and lets all shops through; with one,
  // only that shop stays.
  const ended = shops.filter(({ id, ended_keys = [] }) => ended_keys.length > 0 && id === (entry.id ?? id))
  if (ended.length === 0 || !perm.act('settings')) return null
  return (
    <p className="ph-notice" data-tone="red">
      Ключ більше не діє — {ended.map(({ name, ended_keys }) => `${name}: ${ended_keys?.join(', ')}`).join('; ')}.
      Звідти нічого не надходить. Оновіть його на компʼютері: «Налаштування» → «ФОПи».
    </p>
  )
}

function Counted() {
  const { perm, entry, marketplace, counters, orders, stock, setChatFilter, setTaskView, setTab } = usePhone()
  const { shops = [] } = useShops()
  const { counts, hasFailed } = useAttentionCounts(orders.scope, perm)
  const [isOpen, setOpen] = useStoredFlag('kx_attention_open')
  // Missing only until the first round of reads is over; later rounds keep the last counts, so the
  // placeholder does not come back while this stays mounted.
  if (!counts) return <div className="ph-card ph-attention-waiting" />

  const items = attentionItems(counts, perm, counters.chats?.unread, counters.tasks)
  // A count that failed to load turns into 0 in attentionItems and drops its row, so this is the
  // sign that the list may be short.
  const failure = (hasFailed || counters.hasFailed) && (
    <Waiting error="Не все вдалось перевірити" onRetry={() => refreshKeys('/api/')} />
  )
  // Failure goes before the green notice: with a count missing, an empty list does not prove that
  // nothing waits.
  if (items.length === 0) {
    // Another marketplace's new orders, or another ФОП's, may wait all the same.
    const looked = dotted(
      marketplace !== 'all' && entry.marketplaces.length > 1 && marketplaceLabel(marketplace),
      !entry.isAggregate && shops.length > 1 && entry.name,
    )
    return (
      failure || (
        <p className="ph-notice" data-tone="green">
          {looked ? `${looked}: термінових справ нема` : 'Все під контролем — термінових справ нема'}
        </p>
      )
    )
  }

  function handleToggle() {
    haptic()
    setOpen(!isOpen)
  }
  /** What was chosen on that tab earlier would hide some of what is counted here. */
  function handleGo(target: AttentionTarget) {
    haptic()
    if (target.page === 'orders') orders.lookFor(target.wanted)
    if (target.page === 'stock') stock.lookFor(target)
    if (target.page === 'chats') setChatFilter(ALL_CHATS)
    if (target.page === 'tasks') setTaskView('open')
    setTab(target.page)
  }
  // One red or amber row is enough to colour the bell amber; rows in accent or blue leave it in
  // accent.
  const isUrgent = items.some(({ tone }) => tone === 'red' || tone === 'amber')
  return (
    <section className="ph-card ph-attention">
      <button type="button" aria-expanded={isOpen} onClick={handleToggle}>
        <BellRing className="ph-ink" data-tone={isUrgent ? 'amber' : 'accent'} size={20} aria-hidden />
        <span className="ph-grow ph-lines">
          <b>Потребує уваги</b>
          <small className="ph-cut">{attentionSummary(items)}</small>
        </span>
        <ChevronRight className="ph-chevron" size={18} aria-hidden />
      </button>
      {isOpen &&
        items.map(({ label, count, tone, target }) => (
          <button key={label} type="button" onClick={() => handleGo(target)}>
            <span className="ph-pill" data-tone={tone}>
              {count}
            </span>
            <span className="ph-grow">{label}</span>
            <ChevronRight className="ph-chevron" size={16} aria-hidden />
          </button>
        ))}
      {failure}
    </section>
  )
}
