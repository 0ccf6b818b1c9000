/*
 * Shows the builder's images as tiles and lets the user pick which ones serve as references for a
 * card. The component keeps no state: a press goes through toggleCardReference, and the numbers
 * and dimming are read from the state again on the next render. Enlarging is left to the parent,
 * which gets the image's place in the list.
 */
import { ZoomIn } from 'lucide-react'
import { Thumb } from '@/ui_kit/Thumb'
import type { BuilderProps } from '../builder/Builder'
import { cardReferencePhotos } from '../builder/builderState'
import { toggleCardReference } from './imageActions'

export function CardReferencePicker({ builder, state, onView }: BuilderProps & { onView: (place: number) => void }) {
  const references = cardReferencePhotos(state)
  return (
    <div className="ai-stack">
      <p
        className="ai-quiet"
        title="Найкраще товар на простому фоні без написів: з рекламної картинки ШІ може перенести сцену чи текст."
      >
        Основа: <b>1–3 фото одного товару</b>, краще з різних боків
      </p>
      <div className="ai-references">
        {[...state.images.entries()].map(([place, { source, kind }]) => {
          // An image that is not a reference gives -1 + 1 = 0, which every check below reads as
          // unpicked; the third reference gives 3.
          const number = references.indexOf(source) + 1
          // Undefined removes data-dimmed altogether, while React would write false out as text
          // and the attribute would still be there.
          return (
            <div key={place} className="ai-tile" data-dimmed={!number || undefined}>
              <button
                type="button"
                className="ai-tile-face"
                title={number ? 'Прибрати з картки' : 'Додати до картки'}
                aria-pressed={number > 0}
                onClick={() => toggleCardReference(builder, source)}
              >
                <Thumb url={source} size="100%" />
                {number > 0 && (
                  <span className="ai-tick" aria-hidden>
                    {number}
                  </span>
                )}
              </button>
              {kind === 'generated' && (
                <div className="ai-badges">
                  <span>AI</span>
                </div>
              )}
              <div className="ai-tools">
                <button type="button" title="Збільшити" aria-label="Збільшити фото" onClick={() => onView(place)}>
                  <ZoomIn size={13} />
                </button>
              </div>
            </div>
          )
        })}
      </div>
    </div>
  )
}
