/*
 * Offers the block types of the landing's schema and hands a new blank block to the parent, which
 * owns the list. The limit and the types already taken are worked out from that list on each
 * render.
 */
import { Plus, Star } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { type LandingSection, type LandingTemplateSchema, MOST_SECTIONS, newSectionId } from '../landingConfig'

interface Props {
  sections: readonly LandingSection[]
  schema: LandingTemplateSchema | undefined
  onAdd: (section: LandingSection) => void
}

export function AddBlockMenu({ sections, schema, onAdd }: Props) {
  const [isOpen, setOpen] = useState(false)
  const limit = schema?.max_sections ?? MOST_SECTIONS
  // Being full hides the menu without closing it: isOpen stays true, so the menu returns once a
  // block is removed.
  const isFull = sections.length >= limit
  return (
    <>
      <Button size="lg" icon={Plus} disabled={isFull} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isFull ? `Максимум ${limit} блоків` : 'Додати блок'}
      </Button>
      {isOpen && !isFull && (
        <div className="le-menu" ref={bringIntoView}>
          {Object.entries(schema?.section_types ?? {}).map(([type, { name, repeatable, variants }]) => {
            // A block that is switched off still counts as taken, since only the type is compared.
            const isTaken = !repeatable && sections.some((section) => section.type === type)
            // The first variant listed is the starting one. A null tone leaves the colouring to
            // the template, and the empty content is filled in later.
            const blank = { type, variant: variants[0] ?? 'default', enabled: true, tone: null, content: {} }
            return (
              <button
                key={type}
                type="button"
                disabled={isTaken}
                onClick={() => onAdd({ id: newSectionId(type), ...blank })}
              >
                <span>{name ?? type}</span>
                {isTaken ? <small>вже є</small> : <Plus size={14} aria-hidden="true" />}
              </button>
            )
          })}
          <button type="button" disabled>
            <Star size={14} aria-hidden="true" />
            <span> Відгуки</span>
            <small>лише реальні, скоро</small>
          </button>
        </div>
      )}
    </>
  )
}
