import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useConnectedChannels } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { channelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { Popover } from '@/ui_kit/Popover'
import { isFedByFile } from './cardPrices'
import { FeedLink } from './FeedLink'
import './SharedStockBar.css'

const stockModeDialog = loadable(() => import('./StockModeDialog'))

/** Tells how stock is kept, and lets an owner change it. That hardly ever changes: what it means is a press away. */
export function SharedStockBar({ onChanged }: { onChanged?: () => void }) {
  const { me, enabled, isGiven, canChange } = useStockMode()
  const [isTold, setTold] = useState(false)
  const [isOpen, setOpen] = useState(false)
  const pill = useRef<HTMLButtonElement>(null)
  const fed = useConnectedChannels().filter(isFedByFile)
  if (!me || isGiven) return null
  const state = enabled ? 'увімкнено' : 'вимкнено'
  return (
    <>
      <button
        ref={pill}
        type="button"
        className="shared-stock"
        data-on={enabled || undefined}
        aria-haspopup="dialog"
        aria-expanded={isTold}
        onClick={() => setTold(!isTold)}
      >
        Спільний склад: {state}
        <ChevronDown size={12} aria-hidden="true" />
      </button>
      {isTold && (
        <Popover anchor={pill} label="Спільний склад" className="shared-stock-told" onClose={() => setTold(false)}>
          <p>
            <b>Спільний склад: {state}</b>
            {enabled
              ? ' — Kordyx сам виставляє кількість на всіх маркетплейсах'
              : ' — Склад показує кількість з карток маркетплейсів; правка тут і продаж у Касі змінюють лише відповідну картку'}
            {enabled && fed.length > 0 && (
              <>
                ; {fed.map(channelLabel).join(', ')} — за <FeedLink>вашим фідом</FeedLink>
              </>
            )}
          </p>
          {canChange && (
            <Button
              onClick={() => {
                setTold(false)
                setOpen(true)
              }}
            >
              Змінити
            </Button>
          )}
        </Popover>
      )}
      <LazyDialog
        part={stockModeDialog}
        open={isOpen}
        onClose={() => setOpen(false)}
        onDone={() => {
          setOpen(false)
          onChanged?.()
        }}
      />
    </>
  )
}
