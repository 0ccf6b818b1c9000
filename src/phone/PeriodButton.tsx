import { CalendarDays, Check } from 'lucide-react'
import { useRef, useState } from 'react'
import { GlassRangeCalendar } from '@/ui_kit/GlassRangeCalendar'
import { Popover } from '@/ui_kit/Popover'
import { Chip, GlassButton, RoundButton, SectionLabel } from './controls'
import { haptic } from './native'
import { PERIOD_PRESETS, periodBetween, rangeOf } from './period'
import './PeriodButton.css'

interface Props {
  value: string
  onChange: (period: string) => void
}

export function PeriodButton({ value, onChange, align = 'end' }: Props & { align?: 'start' | 'end' }) {
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)
  return (
    <>
      <RoundButton
        ref={button}
        label="Період"
        aria-expanded={isOpen}
        isOn={isOpen || rangeOf(value) !== null}
        onPress={() => setOpen(!isOpen)}
      >
        <CalendarDays size={19} aria-hidden />
      </RoundButton>
      {isOpen && (
        <Popover anchor={button} align={align} label="Період" className="ph-period" onClose={close}>
          <PeriodPopover value={value} onChange={onChange} onClose={close} />
        </Popover>
      )}
    </>
  )
}

function PeriodPopover({ value, onChange, onClose }: Props & { onClose: () => void }) {
  const [start, setStart] = useState(rangeOf(value)?.[0] ?? '')
  const [end, setEnd] = useState(rangeOf(value)?.[1] ?? null)
  function choose(period: string) {
    onChange(period)
    onClose()
  }
  function handleEnd(day: string | null) {
    haptic()
    setEnd(day)
  }
  function handleApply() {
    haptic()
    if (end) choose(periodBetween(start, end))
  }
  return (
    <>
      <div className="ph-period-row">
        {PERIOD_PRESETS.map(([key, label]) => (
          <Chip key={key} isOn={key === value} onPress={() => choose(key)}>
            {label}
          </Chip>
        ))}
      </div>
      <SectionLabel>Свій діапазон</SectionLabel>
      <GlassRangeCalendar start={start} end={end} onPickStart={setStart} onPickEnd={handleEnd} />
      <div className="ph-period-row">
        <GlassButton onClick={onClose}>Скасувати</GlassButton>
        <GlassButton isAccent disabled={!start || !end} onClick={handleApply}>
          <Check size={15} aria-hidden />
          Застосувати
        </GlassButton>
      </div>
    </>
  )
}
