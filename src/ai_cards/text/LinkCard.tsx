/*
 * Takes a product link and hands it to the builder for loading. The typed text lives in the
 * builder's state and not here, so `loadProductByLink` reads it from there and a reset empties the
 * field as well. Someone without a usable link is passed on to the page through `onManualEntry`.
 */
import { Download, Link, X } from 'lucide-react'
import type { FormEvent } from 'react'
import { Button } from '@/ui_kit/Button'
import type { BuilderProps } from '../builder/Builder'
import { BusyIcon } from '../builder/BusyIcon'
import { loadProductByLink, resetBuilder } from './textActions'

export function LinkCard({ builder, state, onManualEntry }: BuilderProps & { onManualEntry: () => void }) {
  const { url, busy } = state
  function handleSubmit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and reload the page, and the card in
    // memory would be lost.
    event.preventDefault()
    // Nothing waits for this promise: the action itself checks for an empty link and a load
    // already running, and reports through the builder.
    void loadProductByLink(builder)
  }
  // `noValidate` matters because a link may be pasted with words around it: the browser's check of
  // a `url` field would refuse such text, while `loadProductByLink` picks the link out. The
  // disabled submit button also stops Enter in the field.
  return (
    <form className="kx-card ai-link" noValidate onSubmit={handleSubmit}>
      <label className="ai-label" htmlFor="ai-link">
        <Link size={14} aria-hidden /> URL товару — AliExpress / Temu / будь-який
      </label>
      <div>
        <input
          id="ai-link"
          type="url"
          className="lg-input lg-input--mono kx-ai-listing-url"
          placeholder="https://www.aliexpress.com/item/1005001234567890.html"
          autoComplete="off"
          value={url}
          onChange={({ target }) => builder.set({ url: target.value })}
          // The next product's link takes the place of the last one, also when it comes from another window.
          onFocus={({ target }) => target.select()}
        />
        <Button
          type="submit"
          size="lg"
          kind="primary"
          title="Завантажити товар"
          aria-label="Завантажити товар"
          disabled={!url.trim() || busy.scrape}
        >
          <BusyIcon icon={Download} isBusy={busy.scrape} />
          <span className="ai-wide-only">{busy.scrape ? 'Завантажую…' : 'Завантажити товар'}</span>
        </Button>
        {(url || state.scraped || state.generated) && (
          <Button
            icon={X}
            size="lg"
            title="Скинути все й почати з нуля"
            aria-label="Скинути"
            onClick={() => resetBuilder(builder)}
          ></Button>
        )}
      </div>
      <p className="ai-quiet">
        Сайт блокує або посилання немає?{' '}
        <button type="button" className="kx-op-link" onClick={onManualEntry}>
          Ввести опис і фото вручну →
        </button>
      </p>
    </form>
  )
}
