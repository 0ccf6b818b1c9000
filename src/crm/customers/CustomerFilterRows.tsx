import { optionsOf } from '@/core/collections'
import type { MarketKey } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { CUSTOMER_LIFECYCLE, CUSTOMER_TAGS, type CustomerStatsSummary, LIFECYCLE_KEYS } from '../customer'
import type { CustomerFilters } from '../customerData'
import { tint } from '../tint'

export type Choices = Omit<CustomerFilters, 'q'>

interface Props {
  search: string
  choices: Choices
  summary: CustomerStatsSummary | undefined
  onSearch: (text: string) => void
  onChoose: (change: Partial<Choices>) => void
  onSelectPage: () => void
}

const REPEAT_OPTIONS = [
  ['all', 'Усі'],
  ['repeat', 'Повторні'],
] as const
const MARKETPLACE_OPTIONS = optionsOf({
  all: 'Усі',
  prom: 'Prom',
  rozetka: 'Rozetka',
  epicentr: 'Епіцентр',
  kasta: 'Kasta',
  manual: 'Мій магазин',
} satisfies Record<'all' | MarketKey | 'manual', string>)

export function CustomerFilterRows({ search, choices, summary, onSearch, onChoose, onSelectPage }: Props) {
  const { isRepeatOnly, marketplace, lifecycle, presetTag } = choices
  const lifecycleOptions = LIFECYCLE_KEYS.map(
    (key) => [key, `${CUSTOMER_LIFECYCLE[key].plural} ${summary?.lifecycle_counts?.[key] ?? ''}`.trim()] as const,
  )
  const tags = CUSTOMER_TAGS.map((tag) => ({ ...tag, count: summary?.preset_tag_counts?.[tag.key] ?? 0 }))

  return (
    <>
      <Toolbar>
        <SearchBox placeholder="пошук за іменем, телефоном, e-mail…" value={search} onChange={onSearch} />
        <div className="buyer-filters">
          <GlassSeg
            size="sm"
            ariaLabel="Повторні покупці"
            options={REPEAT_OPTIONS}
            value={isRepeatOnly ? 'repeat' : 'all'}
            onChange={(key) => onChoose({ isRepeatOnly: key === 'repeat' })}
          />
          <hr />
          <GlassSeg
            size="sm"
            ariaLabel="Маркетплейс"
            options={MARKETPLACE_OPTIONS}
            value={marketplace}
            onChange={(key) => onChoose({ marketplace: key })}
          />
        </div>
      </Toolbar>
      <div className="buyer-filters">
        <GlassSeg
          size="sm"
          ariaLabel="Статус покупця"
          options={lifecycleOptions}
          value={lifecycle}
          onChange={(key) => onChoose({ lifecycle: key === lifecycle ? null : key })}
        />
        {tags
          .filter(({ key, count }) => count > 0 || key === presetTag)
          .map(({ key, label, color, count }) => (
            <button
              key={key}
              type="button"
              className="kx-chip crm-tinted"
              style={tint(color)}
              aria-pressed={key === presetTag}
              onClick={() => onChoose({ presetTag: key === presetTag ? null : key })}
            >
              {label} {count > 0 && <b>{count}</b>}
            </button>
          ))}
        {(lifecycle || presetTag) && (
          <>
            <Button onClick={onSelectPage}>Виділити всіх на сторінці</Button>
            <Button kind="ghost" onClick={() => onChoose({ lifecycle: null, presetTag: null })}>
              Скинути сегмент
            </Button>
          </>
        )}
      </div>
    </>
  )
}
