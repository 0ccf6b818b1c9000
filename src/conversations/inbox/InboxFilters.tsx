/*
 * Renders the search box, channel tabs, unread switch and tag choice above the thread list. It
 * holds neither filter nor search itself: each control hands the parent a whole new filter, copied
 * from the current one with a single field changed. The tabs carry counts, and until these arrive,
 * blanks of the last known width keep their place.
 */
import { ChevronDown, Info } from 'lucide-react'
import { pickLang } from '@/core/lang'
import { shownAddress } from '@/core/outside'
import { useLastKnown } from '@/core/useLastKnown'
import { CHANNELS } from '@/core/vocab/channels'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { SearchBox } from '@/ui_kit/SearchBox'
import type { ChatCountsRecord } from '../chat'
import { type ThreadFilter, usePopularChatTags } from '../chatsData'
import { InboxActions } from './InboxHeader'

/**
 * The key goes into `filter.channel`, and the last entry names the field of the counts shown
 * beside the label. The remembered widths belong to positions in this list, so reordering it
 * mismatches them until new counts come.
 */
const TABS: [key: string, label: string, count: keyof ChatCountsRecord][] = [
  ['all', pickLang('Усі', 'All'), 'total'],
  ['prom', 'Prom', 'prom_unread'],
  ['rozetka', pickLang('Розетка', 'Rozetka'), 'rozetka_unread'],
  ['telegram', 'Telegram', 'telegram_unread'],
  ['olx', 'OLX', 'olx_unread'],
  ['instagram', 'Instagram', 'instagram_unread'],
  ['ig_comments', pickLang('Коментарі Instagram', 'Instagram comments'), 'ig_comments_unread'],
]
const LIMITS_TEXT = pickLang(
  `Розетка віддає ~20 нещодавніх чатів — старіші лише в кабінеті продавця. Для чатів Prom потрібен токен із доступом «Чат: Читання+Запис» (${shownAddress(CHANNELS.prom.cabinet)} → API-токени)`,
  'Rozetka API returns ~20 recent chats; older ones are only in the seller cabinet. Prom chats need a token with the “Chat: Read+Write” scope.',
)

interface Props {
  filter: ThreadFilter
  search: string
  counts: ChatCountsRecord | undefined
  isMobile: boolean
  onFilter: (filter: ThreadFilter) => void
  onSearch: (text: string) => void
}
export function InboxFilters({ filter, search, counts, isMobile, onFilter, onSearch }: Props) {
  // Zero and a missing count both become an empty string, so a tab never shows "0".
  const countOf = (tab: (typeof TABS)[number]) => String(counts?.[tab[2]] || '')
  // Only the lengths are remembered: counts of 12, 3 and then zeros give "2,1,0,0,0,0,0". While
  // `counts` is undefined, the hook is handed undefined and what it returns is used instead.
  const digits = useLastKnown('chat_counts', counts && TABS.map((tab) => countOf(tab).length).join()).split(',')
  // Two spaces are as wide as a digit: the choices beside the tabs stay where they are when the counts come.
  const tabs = TABS.map((tab, index) => {
    const [key, label] = tab
    // A remembered length of 2 becomes four blanks. They are non-breaking because ordinary spaces
    // in a row would collapse. With no entry for a tab, `Number(undefined)` is NaN, which `repeat`
    // takes as 0.
    const count = counts ? countOf(tab) : '\u00a0\u00a0'.repeat(Number(digits[index]))
    // Blanks count as a non-empty string, so they are appended just as a number would be.
    return [key, count ? `${label} ${count}` : label] as const
  })
  return (
    <div className="chats-filters">
      <div className="chats-search">
        <SearchBox
          label={pickLang('Пошук чатів', 'Search chats')}
          placeholder={
            isMobile
              ? 'Імʼя, телефон, №'
              : pickLang('Пошук: імʼя, телефон, № замовлення', 'Search: name, phone, order #')
          }
          value={search}
          onChange={onSearch}
        />
        {isMobile && <InboxActions compact />}
      </div>
      <div className="chats-tabs">
        <GlassSeg
          size="sm"
          ariaLabel={pickLang('Канал', 'Channel')}
          options={tabs}
          value={filter.channel}
          onChange={(channel) => onFilter({ ...filter, channel })}
        />
      </div>
      <ChoiceChip
        isOn={filter.isUnreadOnly}
        onClick={() => onFilter({ ...filter, isUnreadOnly: !filter.isUnreadOnly })}
      >
        {pickLang('Тільки непрочитані', 'Unread only')}
      </ChoiceChip>
      <ChatTagFilter value={filter.tag} onChange={(tag) => onFilter({ ...filter, tag })} />
      {!isMobile && (
        <span className="chats-info" role="img" title={LIMITS_TEXT} aria-label={LIMITS_TEXT}>
          <Info size={15} />
        </span>
      )}
    </div>
  )
}

const ALL_TAGS = 'Усі позначки'
const TAG_FILTER = 'Показати чати з позначкою'

/**
 * An empty `value` means that no tag is chosen.
 */
function ChatTagFilter({ value, onChange }: { value: string; onChange: (tag: string) => void }) {
  const popular = usePopularChatTags()
  // The chosen tag stays a choice when its last thread has lost it.
  const tags = !value || popular.includes(value) ? popular : [...popular, value]
  // There is something to choose while any tag is popular or one is chosen already. The check
  // comes after the hook, which must run on each render.
  if (tags.length === 0) return null
  // An option without a `value` attribute has its text as its value, so `onChange` receives the
  // tag itself. The entry for all tags needs its explicit empty value to clear the filter.
  return (
    <span className={`kx-chip chats-tag-filter ${value ? 'active' : ''}`}>
      {value || ALL_TAGS}
      <ChevronDown size={13} />
      <select
        aria-label={TAG_FILTER}
        title={TAG_FILTER}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      >
        <option value="">{ALL_TAGS}</option>
        {tags.map((tag) => (
          <option key={tag}>{tag}</option>
        ))}
      </select>
    </span>
  )
}
