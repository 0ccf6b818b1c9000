/*
 * Shows one foldable block of the guide: a heading with the number of entries, and under it a row
 * for each entry while the block is open. A row hands its target to onGo, so moving to the feature
 * is left to the parent.
 */
import { ArrowRight, ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { FeatureEntry, FeatureTarget } from '@/core/shell'
import { Button } from '@/ui_kit/Button'

interface Props {
  heading: ReactNode
  entries: readonly FeatureEntry[]
  isOpenAtFirst?: boolean
  onGo: (target: FeatureTarget) => void
}

export function GuideBlock({ heading, entries, isOpenAtFirst = false, onGo }: Props) {
  // Read on the first render only; a later change of isOpenAtFirst neither opens nor closes the
  // block.
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  if (entries.length === 0) return null
  return (
    <section>
      <h3>
        <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          <ChevronRight size={15} aria-hidden />
          {heading} <span>({entries.length})</span>
        </button>
      </h3>
      {isOpen && entries.map((entry) => <FeatureGuideRow key={entry.title} entry={entry} onGo={onGo} />)}
    </section>
  )
}

const FeatureGuideRow = ({
  entry: { title, desc, where, go },
  onGo,
}: Pick<Props, 'onGo'> & { entry: FeatureEntry }) => (
  <article aria-label={title}>
    <div>
      <h4>{title}</h4>
      <p>{desc}</p>
      {where && <small>Де: {where}</small>}
    </div>
    {go && (
      <Button size="lg" onClick={() => onGo(go)}>
        Перейти <ArrowRight size={13} aria-hidden />
      </Button>
    )}
  </article>
)
