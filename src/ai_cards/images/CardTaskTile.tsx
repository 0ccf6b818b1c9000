/*
 * Draws one task as a tile: a picture that can be pressed to pick the task, its label and a button
 * that enlarges the picture. What is marked, dimmed or already made comes from the parent, and
 * only the enlarged view is kept here. The same source feeds the tile and the preview, so both
 * show either the made photo or the example.
 */
import { Check, ZoomIn } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { Picture } from '@/ui_kit/Picture'
import type { CardCategory } from '../cardCategories'
import { type CardTask, cardExampleName } from '../cardTasks'

/**
 * The viewer's code comes through a dynamic import, and the named export is handed over as
 * default, the shape that a lazily loaded component takes.
 */
const examplePreview = loadable(async () => ({ default: (await import('../photos/viewers')).ExamplePreview }))

interface Props {
  row: CardTask
  category: CardCategory
  isMarked: boolean
  isDimmed?: boolean
  /** The photo that was made by it stands in place of the example. */
  made?: string
  onPress: () => void
}

export function CardTaskTile({ row, category, isMarked, isDimmed, made, onPress }: Props) {
  const [isEnlarged, setEnlarged] = useState(false)
  // The example depends on the category as well as the task, so changing the category can change
  // the picture of a tile without a made photo.
  const src = made ?? `/ai-card-examples/${cardExampleName(row, category)}.jpg`
  const alt = made ? `Готове фото: ${row.label}` : `Приклад: ${row.label}`
  return (
    <div className="ai-task">
      <div className="ai-tile" data-group={row.group} data-dimmed={isDimmed || undefined}>
        <button type="button" className="ai-tile-face" title={row.desc} aria-pressed={isMarked} onClick={onPress}>
          <Picture src={src} alt={alt} />
          {isMarked && (
            <span className="ai-tick">
              <Check size={13} />
            </span>
          )}
        </button>
        {made && (
          <div className="ai-badges">
            <span data-tone="positive">готово</span>
          </div>
        )}
        <div className="ai-tools">
          <button
            type="button"
            title="Збільшити"
            aria-label={made ? 'Збільшити фото' : 'Збільшити приклад'}
            onClick={() => setEnlarged(true)}
          >
            <ZoomIn size={13} />
          </button>
        </div>
      </div>
      {row.label}
      {isEnlarged && (
        <LazyPart
          part={examplePreview}
          src={src}
          label={row.label}
          desc={row.desc}
          onClose={() => setEnlarged(false)}
        />
      )}
    </div>
  )
}
