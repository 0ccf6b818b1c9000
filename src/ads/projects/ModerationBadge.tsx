/*
 * Shows a pill for restricted or prohibited products and nothing for allowed or unmoderated ones,
 * with the category and reason in its tooltip.
 */
import { Ban, Info } from 'lucide-react'
import { Pill } from '@/ui_kit/Pill'
import { type AdModerationRecord, moderationReason } from '../adProject'

const HEALTH = /БАД|вітамін|Косметик|Медичн|Схуднення/i

/**
 * A missing or health-related category gives the general warning about medical claims; any other
 * category is named in lower case. The pattern matches parts of words and ignores case.
 */
const restriction = (category = '') =>
  !category || HEALTH.test(category) ? 'Обмежено: без медичних тверджень' : `Обмежено: ${category.toLowerCase()}`

export function ModerationBadge({ moderation, isCompact }: { moderation?: AdModerationRecord; isCompact?: boolean }) {
  if (!moderation || moderation.verdict === 'allowed') return null
  const title = [moderation.category, moderationReason(moderation)].filter(Boolean).join(' — ')
  if (moderation.verdict === 'prohibited')
    return (
      <Pill tone="negative" title={title}>
        <Ban size={12} /> Заборонено для реклами
      </Pill>
    )
  return (
    <Pill tone="warning" title={title}>
      <Info size={12} /> {isCompact ? 'Обмежено' : restriction(moderation.category)}
    </Pill>
  )
}
