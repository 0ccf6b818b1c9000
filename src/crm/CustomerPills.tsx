import { channelColor } from '@/core/vocab/channels'
import { Pill } from '@/ui_kit/Pill'
import { lifecycleEntry, ownTagsOf, presetTagsOf } from './customer'
import './CustomerPills.css'

interface TagProps {
  tags: readonly string[] | undefined
  max?: number
}

export const PresetTagPills = ({ tags, max = 3 }: TagProps) =>
  presetTagsOf(tags)
    .slice(0, max)
    .map(({ key, label, color }) => (
      <Pill key={key} color={color}>
        {label}
      </Pill>
    ))

export function OwnTagPills({ tags, max = 3 }: TagProps) {
  const own = ownTagsOf(tags)
  const others = own.slice(max)
  return (
    <>
      {own.slice(0, max).map((tag) => (
        <Pill key={tag} title={tag}>
          <span className="buyer-own-tag">{tag}</span>
        </Pill>
      ))}
      {others.length > 0 && <Pill title={others.join(', ')}>+{others.length}</Pill>}
    </>
  )
}

export function LifecyclePill({ lifecycle }: { lifecycle: string | undefined }) {
  const { label, color } = lifecycleEntry(lifecycle)
  return (
    <Pill color={color} title={`Авто-статус: ${label.toLowerCase()}`}>
      {label}
    </Pill>
  )
}

const SOURCE_PILLS = [
  ['prom', 'Prom'],
  ['rozetka', 'Rozetka'],
] as const

export function MarketplaceSourcePills({ sources }: { sources: readonly string[] | undefined }) {
  if (!sources?.length) return <span className="kx-hint">—</span>
  return SOURCE_PILLS.filter(([key]) => sources.includes(key)).map(([key, label]) => (
    <Pill key={key} color={channelColor(key)}>
      {label}
    </Pill>
  ))
}
