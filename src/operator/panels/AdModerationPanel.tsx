/*
 * Lists moderated ads in a foldable panel and lets an admin overrule their verdicts. The panel
 * holds the read, the filter and a single write that it hands to all rows, so while one decision
 * is being sent the verdict buttons of every row are disabled. A row turns a click into a verdict
 * with a note and sends it through that write. Blocked attempts come from the same answer as the
 * ads and are shown as one more filter.
 */
import { Megaphone } from 'lucide-react'
import { useRef, useState } from 'react'
import { useWrite, type Write } from '@/core/api/useWrite'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { Loaded } from '@/ui_kit/Loaded'
import { GradientSpinner } from '@/ui_kit/spinners'
import { alertFailure } from '../consoleData'
import { Button, Fold, PillToggles } from '../consoleParts'
import { fmtDaysAgo } from '../format'
import { labelOf, MODERATION_SOURCE, MODERATION_STATUS } from '../labels'
import type { BlockedAdAttempt, ModerationItemRecord } from '../panelRecords'
import { giveVerdict, useModeration } from './panelData'

/**
 * An empty email gives way to the id, as in `user 15`, so a row always names its seller.
 */
const sellerOf = ({ email, user_id }: { email: string; user_id: number }) => email || `user ${user_id}`

function ModerationItem({ item, sending }: { item: ModerationItemRecord; sending: Write }) {
  const { id, landing, source, ai } = item
  // Undefined for a verdict that is missing or not in the table; the row then shows the raw
  // verdict, or «Не перевірено» if there is none.
  const status = entryOf(MODERATION_STATUS, item.verdict)
  /** Written and not taken yet: a refused decision offers it again. */
  const reason = useRef('')
  function decide(verdict: string) {
    // Only a ban asks for a reason, and the prompt starts with the one that is still waiting.
    // Cancelling gives `null` and stops the decision, while an empty reason is `''` and goes on.
    const note = verdict === 'prohibited' ? prompt('Причина заборони (бачитиме продавець):', reason.current) : ''
    if (note === null) return
    // Saved before the request starts, so that a failure can't lose it. The empty note of another
    // verdict leaves it alone.
    if (note) reason.current = note
    // The failure handler is the second argument of `then`, so it hears only a rejected
    // `giveVerdict`. On that path the reason isn't cleared, and the next prompt offers it again.
    const give = () =>
      giveVerdict(id, verdict, note).then(() => {
        // Cleared after a success with whichever verdict, so an old reason doesn't turn up in a
        // later ban.
        reason.current = ''
      }, alertFailure)
    // Joins the row and the verdict, as in `12 allowed`. The buttons build the same string for
    // `isRunning`, and if the two differed the spinner wouldn't appear on the pressed one.
    sending.write(give, { key: `${id} ${verdict}` })
  }
  return (
    <li className="adm-row adm-wrap">
      <div className="adm-stack adm-grow">
        <b>
          #{id} · {item.product_name || 'товар видалено'}
        </b>
        <span className="adm-dim">
          {dotted(sellerOf(item), item.sku, fmtDaysAgo(item.created_at))}
          {landing && (
            <>
              {' '}
              ·{' '}
              <a href={safeHref(landing.url)} target="_blank" rel="noopener noreferrer">
                /lp/{landing.slug}
              </a>
              {!landing.published && ' (не опубліковано)'}
            </>
          )}
        </span>
        <span className="adm-dim">
          <b data-ink={status?.tone}>{status?.label ?? (item.verdict || 'Не перевірено')}</b>
          {source && ` · ${labelOf(MODERATION_SOURCE, source)}`}
          {item.category && ` · ${item.category}`}
        </span>
        {item.reasons[0] && <span className="adm-dim">{item.reasons[0]}</span>}
        {ai?.reason && source !== 'ai' && (
          <span className="adm-dim">
            ШІ: {ai.verdict} ({ai.confidence}) — {ai.reason}
          </span>
        )}
      </div>
      <div className="adm-row adm-wrap">
        {Object.entries(MODERATION_STATUS).map(([verdict, { label, tone }]) => (
          <Button
            key={verdict}
            data-ink={tone}
            disabled={sending.isBusy || (source === 'admin' && verdict === item.verdict)}
            onClick={() => decide(verdict)}
          >
            {sending.isRunning(`${id} ${verdict}`) && <GradientSpinner size={12} />} {label}
          </Button>
        ))}
        {source === 'admin' && (
          <Button
            title="Зняти рішення адміна — знову перевіряють правила"
            disabled={sending.isBusy}
            onClick={() => decide('auto')}
          >
            Автоматично
          </Button>
        )}
      </div>
    </li>
  )
}

const Attempts = ({ attempts }: { attempts: BlockedAdAttempt[] }) =>
  attempts.length === 0 ? (
    <p className="adm-dim">Заблокованих спроб немає</p>
  ) : (
    <ul className="adm-list">
      {attempts.map((attempt) => (
        <li key={attempt.id} className="adm-row adm-wrap">
          <span className="adm-dim adm-age">{fmtDaysAgo(attempt.ts)}</span>
          <b>{sellerOf(attempt)}</b>
          <span>{attempt.summary}</span>
        </li>
      ))}
    </ul>
  )

/**
 * Apart from `all`, the first values are compared with an item's `verdict` as they stand, so they
 * must match its codes exactly. The attempts toggle is added at render because its label holds a
 * count.
 */
const FILTERS = [
  ['all', 'Усі'],
  ['prohibited', 'Заборонено'],
  ['restricted', 'Обмежено'],
  ['allowed', 'Дозволено'],
] as const

export function AdModerationPanel() {
  const [isOpen, setOpen] = useState(false)
  const [filter, setFilter] = useState('all')
  const read = useModeration(isOpen)
  const sending = useWrite()
  // Counts all items whatever the filter is, and leaves the number out until the data is there.
  const title = read.data ? `Модерація реклами (${read.data.items.length})` : 'Модерація реклами'
  return (
    <Fold icon={Megaphone} title={title} hasWords isOpen={isOpen} onToggle={() => setOpen(!isOpen)}>
      <PillToggles
        options={[...FILTERS, ['attempts', `Спроби (${read.data?.blocked.length ?? '…'})`]]}
        value={filter}
        onChange={setFilter}
      />
      <Loaded read={read} loadingText="Завантажую…">
        {({ items, blocked }) => {
          // Has to come before the filtering: `attempts` isn't a verdict, so the comparison below
          // would look for ads with that verdict.
          if (filter === 'attempts') return <Attempts attempts={blocked} />
          // An ad with no verdict matches none of the named ones, so it can be found only under
          // `all`.
          const shown = items.filter(({ verdict }) => filter === 'all' || verdict === filter)
          if (shown.length === 0) return <p className="adm-dim">Немає</p>
          return (
            <ul className="adm-list">
              {shown.map((item) => (
                <ModerationItem key={item.id} item={item} sending={sending} />
              ))}
            </ul>
          )
        }}
      </Loaded>
    </Fold>
  )
}
