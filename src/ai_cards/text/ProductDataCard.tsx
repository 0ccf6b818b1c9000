/*
 * Sums up the product that the listing text will be written from and starts that writing. The same
 * action serves the first text and a rewrite, which is offered after the seller adds a photo. The
 * summary is shortened for display only; the product itself stays whole.
 */
import { Sparkles } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { Note } from '@/ui_kit/Note'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import type { BuilderProps } from '../builder/Builder'
import { BusyIcon } from '../builder/BusyIcon'
import type { ScrapedProduct } from '../productCard'
import { generateListingText } from './textActions'

/**
 * A description of exactly 200 is shown in full; one of 250 loses its last 50 and gets the
 * ellipsis.
 */
const SHOWN_LETTERS = 200

export function ProductDataCard({ builder, state, product }: BuilderProps & { product: ScrapedProduct }) {
  const description = product.description ?? ''
  // Shared by both buttons, so that they lock together while a text is being written.
  // `generateListingText` asks by itself before it replaces the seller's own edits, and it
  // withdraws the rewrite offer once it starts.
  const writing = { disabled: state.busy.gen, onClick: () => generateListingText(builder) }
  // The price needs the ternary: with `&&` a price of 0 would be printed as a bare 0. The rewrite
  // offer also requires an existing text, as there is nothing to rewrite before the first one.
  return (
    <Panel
      title={
        <span className="ai-line">
          Дані з посилання <Pill>{product.source_site}</Pill>
          {product.price ? (
            <Pill tone="accent">
              {product.price} {product.currency}
            </Pill>
          ) : null}
        </span>
      }
      actions={
        <Button kind="primary" {...writing}>
          <BusyIcon icon={Sparkles} isBusy={state.busy.gen} />
          {state.busy.gen ? 'Пишу опис…' : 'Написати опис'}
        </Button>
      }
    >
      {state.isRewriteOffered && state.generated && (
        <Note isNews className="ai-line">
          <span className="ai-grow">Ви додали своє фото. Переписати опис з урахуванням того, що на ньому видно?</span>
          <Button {...writing}>Переписати опис</Button>
          <Button kind="ghost" onClick={() => builder.set({ isRewriteOffered: false })}>
            Ні
          </Button>
        </Note>
      )}
      <div className="ai-stack">
        <b>{product.title || '—'}</b>
        {description && (
          <p className="ai-quiet">
            {description.slice(0, SHOWN_LETTERS)}
            {description.length > SHOWN_LETTERS && '…'}
          </p>
        )}
        <ul className="ai-tags">
          {Object.entries(product.specs ?? {})
            .slice(0, 6)
            .map(([name, value]) => (
              <li key={name}>
                {name}: <b>{value}</b>
              </li>
            ))}
        </ul>
      </div>
    </Panel>
  )
}
