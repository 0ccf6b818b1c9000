/*
 * Shows the current marketplace as a button and opens a sheet to choose another, with the stock
 * page offered as one more choice. `choicesOn` builds the list for the screen and the connected
 * channels, and `choose` turns a pick into a change of page, of marketplace, or both.
 */
import { Check, ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { useChannels } from '@/core/chosenChannels'
import { LazyDialog } from '@/core/loading/LazyPart'
import { ALL_MARKETPLACES_PAGES, type MarketplaceKey, type PageKey } from '@/core/shell'
import { CHANNELS, type ChannelKey } from '@/core/vocab/channels'
import { glassModal } from '@/ui_kit/glassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { mayOpen } from '../workspace/route'

interface Choice {
  /**
   * `stock` is a page and not a marketplace, so `choose` has to deal with it before `onChange` is
   * called.
   */
  key: MarketplaceKey | 'stock'
  label: string
  color?: string
}

function choicesOn(screen: PageKey, channels: ChannelKey[]): Choice[] {
  // With two channels, on a page that can show all of them and with stock allowed, the list is
  // all, first, second, stock. With one channel the entry for all is dropped, as it would mean the
  // same.
  const choices: Choice[] = channels.map((key) => ({ key, ...CHANNELS[key] }))
  if (ALL_MARKETPLACES_PAGES.includes(screen) && choices.length > 1)
    choices.unshift({ key: 'all', label: 'Усі майданчики' })
  if (mayOpen('stock')) choices.push({ key: 'stock', label: 'Склад' })
  return choices
}

interface Props {
  value: MarketplaceKey
  onChange: (marketplace: MarketplaceKey) => void
  screen: PageKey
  onSetPage: (page: PageKey) => void
  /** Beside a line of pages. */
  short?: boolean
}
export function PhoneMarketplacePicker({ value, onChange, screen, onSetPage, short = false }: Props) {
  const channels = useChannels()
  const [isOpen, setOpen] = useState(false)
  const isStock = screen === 'stock' || screen === 'suppliers'
  const choices = choicesOn(screen, channels)
  // If the value is not on offer, such as `all` on a page that shows one marketplace, the first
  // choice stands in. With no choices at all this is undefined, hence the `?.` and the fallback
  // label below.
  const chosen = choices.find(({ key }) => key === (isStock ? 'stock' : value)) ?? choices[0]

  function choose(key: Choice['key']) {
    setOpen(false)
    if (key === 'stock') return onSetPage('stock')
    // The stock pages have no marketplace to switch, so picking one there leads to the overview as
    // well; elsewhere the page stays as it is.
    if (isStock) onSetPage('overview')
    onChange(key)
  }
  return (
    <>
      <button type="button" className="market-pick" aria-haspopup="dialog" onClick={() => setOpen(true)}>
        <i className="market-dot" style={{ background: chosen?.color }} />
        <span>{short && chosen?.key === 'all' ? 'Усі' : (chosen?.label ?? 'Prom')}</span>
        <ChevronDown size={13} />
      </button>
      {/* The bar's own glass would hold a layer inside it captive. */}
      <ThemedPortal>
        <LazyDialog
          part={glassModal}
          open={isOpen}
          onClose={() => setOpen(false)}
          maxWidth={420}
          zIndex={1500}
          label="Площадка"
        >
          <div className="market-sheet">
            <span className="lg-label">Площадка</span>
            {choices.map(({ key, label, color }) => (
              <button
                key={key}
                type="button"
                className="lg-row"
                aria-pressed={key === chosen?.key}
                onClick={() => choose(key)}
              >
                <i className="market-dot" style={{ background: color }} />
                <span>{label}</span>
                {key === chosen?.key && <Check size={16} />}
              </button>
            ))}
          </div>
        </LazyDialog>
      </ThemedPortal>
    </>
  )
}
