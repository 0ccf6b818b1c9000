/*
 * Shows how far the current card has come, as a short bar on mobile and as a list of steps
 * elsewhere. Nothing is stored here: each step is derived from the builder's state, so clearing
 * that state also takes the mark away.
 */
import { Check, FileText, Image, Link, Send, Sparkles } from 'lucide-react'
import { useIsMobile } from '@/core/useIsMobile'
import { BusyIcon } from './BusyIcon'
import type { BuilderState } from './builderState'

const BUILDER_STEPS = [
  { id: 'url', label: 'Посилання', icon: Link },
  { id: 'scrape', label: 'Дані товару', icon: FileText },
  { id: 'ai', label: 'Опис', icon: Sparkles },
  { id: 'img', label: 'Фото', icon: Image },
  { id: 'pub', label: 'Публікація', icon: Send },
] as const

export function BuilderSteps({ state: { url, scraped, generated, images, busy } }: { state: BuilderState }) {
  // The steps are judged independently and in no order: an address and a photo without a
  // description count as 2 of 5. Publication is never marked done here, so the count stops at 4.
  const done = {
    url: url.trim() !== '',
    scrape: scraped !== null,
    ai: generated !== null,
    img: images.length > 0,
    pub: false,
  }
  // The hook in the condition below runs on each render, ahead of both returns, as React requires.
  const count = Object.values(done).filter(Boolean).length
  if (useIsMobile())
    return (
      <div className="ai-steps-short">
        <progress className="ai-progress" aria-label="Кроки" value={count} max={BUILDER_STEPS.length} />
        <b>
          {count}/{BUILDER_STEPS.length}
        </b>
      </div>
    )
  return (
    <div className="ai-steps">
      <ol>
        {BUILDER_STEPS.map(({ id, label, icon }) => (
          <li key={id} data-done={done[id] || undefined}>
            <span>
              <BusyIcon
                icon={done[id] ? Check : icon}
                isBusy={(id === 'scrape' && busy.scrape) || (id === 'ai' && busy.gen)}
              />
            </span>
            {label}
          </li>
        ))}
      </ol>
      <p>
        <b>{count}</b> / {BUILDER_STEPS.length} кроків
      </p>
    </div>
  )
}
