import { Check, ZoomIn } from 'lucide-react'
import { useState } from 'react'
import type { CardCategory } from '../cardCategories'
import { type CardTask, cardExampleName } from '../cardTasks'
import { ExamplePreview } from '../photos/viewers'

interface Props {
  row: CardTask
  category: CardCategory
  isMarked: boolean
  isDimmed?: boolean
  isMade?: boolean
  onPress: () => void
}

export function CardTaskTile({ row, category, isMarked, isDimmed, isMade, onPress }: Props) {
  const [isEnlarged, setEnlarged] = useState(false)
  const src = `/ai-card-examples/${cardExampleName(row, category)}.jpg`
  return (
    <div className="ai-task">
      <div className="ai-tile" data-group={row.group} data-dimmed={isDimmed || undefined}>
        <button type="button" className="ai-tile-face" title={row.desc} aria-pressed={isMarked} onClick={onPress}>
          <img src={src} alt={`Приклад: ${row.label}`} loading="lazy" />
          {isMarked && (
            <span className="ai-tick">
              <Check size={13} />
            </span>
          )}
        </button>
        {isMade && (
          <div className="ai-badges">
            <span data-tone="positive">готово</span>
          </div>
        )}
        <div className="ai-tools">
          <button type="button" title="Збільшити" aria-label="Збільшити приклад" onClick={() => setEnlarged(true)}>
            <ZoomIn size={13} />
          </button>
        </div>
      </div>
      {row.label}
      {isEnlarged && <ExamplePreview src={src} label={row.label} desc={row.desc} onClose={() => setEnlarged(false)} />}
    </div>
  )
}
