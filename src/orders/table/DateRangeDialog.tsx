import { Check } from 'lucide-react'
import { useState } from 'react'
import { isoToDmy, kyivToday } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { GlassRangeCalendar } from '@/ui_kit/GlassRangeCalendar'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'

interface Props {
  open: boolean
  value: string
  onChange: (value: string) => void
  onClose: () => void
}

/** It keeps the days that were picked, also after it was closed without a choice. */
export default function DateRangeDialog({ open, value, onChange, onClose }: Props) {
  // Until days are picked they follow today: the dialog stays on the page once it has been opened.
  const [first, setStart] = useState(value.split(':')[0])
  const start = first || kyivToday()
  const [last, setEnd] = useState<string | null | undefined>(value.split(':')[1])
  const end = last === undefined ? start : last
  const choose = (range: string) => {
    onChange(range)
    onClose()
  }
  return (
    <ThemedPortal>
      <LiquidGlassModal open={open} onClose={onClose} maxWidth={360} zIndex={1340}>
        <LGHeader title="Дата замовлення" />
        <div className="ord-range">
          <div className="ord-range-days">
            <span>
              Від: <b>{isoToDmy(start) || 'Оберіть'}</b>
            </span>
            <span>
              До: <b>{isoToDmy(end) || 'Оберіть'}</b>
            </span>
          </div>
          <GlassRangeCalendar start={start} end={end} onPickStart={setStart} onPickEnd={setEnd} />
          <div className="ord-range-buttons">
            {value && (
              <Button size="lg" kind="ghost" onClick={() => choose('')}>
                Скинути
              </Button>
            )}
            <Button size="lg" onClick={onClose}>
              Скасувати
            </Button>
            <Button
              icon={Check}
              size="lg"
              kind="primary"
              disabled={!start}
              onClick={() => choose([start, end || start].sort().join(':'))}
            >
              Застосувати
            </Button>
          </div>
        </div>
      </LiquidGlassModal>
    </ThemedPortal>
  )
}
