/*
 * Lets the reader pick a period from preset pills or as a range of days, and reports either as one
 * string. The pills and the form's apply button all go through `choose`, which reports the value
 * and closes the form. The form is the same in both layouts: a dialog on a phone, a pop-over
 * elsewhere. Its code is loaded on demand, and fetching begins as soon as the pointer comes over
 * the calendar button.
 */
import { Calendar, Check } from 'lucide-react'
import { useRef, useState } from 'react'
import { LazyDialog, LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { shortRange } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from './Button'
import { glassModal } from './glassModal'
import { Popover } from './Popover'
import { SlidingPill } from './SlidingPill'

/**
 * The loader wants a module with a default export, and the form is exported by name, so it is
 * rewrapped.
 */
const RangeForm = loadable(async () => ({ default: (await import('./RangeForm')).RangeForm }))

const DEFAULT_ITEMS = ['7d', '30d', '90d', '365d', 'all']
/**
 * Either end may be missing: "r::2024-03-20" gives no start and the 20th as the end. It checks the
 * shape of a date, not that such a day exists.
 */
const RANGE = /^r:(\d{4}-\d\d-\d\d)?:(\d{4}-\d\d-\d\d)?$/
const TITLE = 'Свій діапазон'

interface Props {
  /** A preset ("30d", "all") or a range of days: "r:2024-03-05:2024-03-20". */
  value: string
  onChange: (value: string) => void
  items?: readonly string[]
  /** What picked days mean here, where it isn't these days themselves. */
  note?: string
}

/**
 * "30d" becomes "30д"; "all" has words of its own.
 */
const nameOf = (key: string) => (key === 'all' ? 'Весь час' : key.replace('d', 'д'))

export function PeriodPicker({ value, onChange, items = DEFAULT_ITEMS, note }: Props) {
  const isMobile = useIsMobile()
  const isCustom = value.startsWith('r:')
  // A preset doesn't match, and the empty array then leaves both ends undefined.
  const [, from, to] = RANGE.exec(value) ?? []
  const [isOpen, setOpen] = useState(false)
  const anchor = useRef<HTMLDivElement>(null)
  // They outlive the pop-over: whoever closes it by mistake finds the picked days again.
  const [start, setStart] = useState(from)
  // Nothing until days are picked: it would still be today's date when the page has stood open for a week.
  const [end, setEnd] = useState<string | null | undefined>(to)
  // Asks whether the value has a pill here. "14d" with the default items has none, so the calendar
  // button is marked and bears its name, "14д".
  const isPreset = items.includes(value)
  // The calendar button is marked from the moment the form opens, while `value` is still the old
  // one; closing without a choice moves the mark back.
  const marked = isOpen || !isPreset ? 'custom' : value
  const close = () => setOpen(false)
  const choose = (next: string) => {
    onChange(next)
    close()
  }

  // Picked days stay in `start` and `end` until they are applied, and only then reach `onChange`
  // as "r:first:last". The reset button is there just for a range and goes to "30d".
  const form = (
    <LazyPart
      part={RangeForm}
      start={start}
      end={end}
      onPickStart={setStart}
      onPickEnd={setEnd}
      emptyText="Оберіть"
      onCancel={close}
      onApply={(first, last) => choose(`r:${first}:${last}`)}
      note={note}
      applyIcon={<Check size={14} aria-hidden="true" />}
    >
      {isCustom && (
        <Button size="lg" kind="ghost" onClick={() => choose('30d')}>
          Скинути
        </Button>
      )}
    </LazyPart>
  )

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div ref={anchor} className="kx-period" role="group" aria-label="Період">
      <SlidingPill at={marked} />
      {items.map((key) => (
        <button key={key} type="button" data-pill={key} aria-pressed={marked === key} onClick={() => choose(key)}>
          {nameOf(key)}
        </button>
      ))}
      <button
        type="button"
        data-pill="custom"
        title="Свій діапазон дат"
        aria-pressed={marked === 'custom'}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onPointerEnter={() => void RangeForm.fetch()}
        onClick={() => setOpen(!isOpen)}
      >
        <Calendar size={13} aria-hidden="true" />
        {isCustom ? shortRange([from, to]).join('–') : !isPreset && nameOf(value)}
      </button>
      {isMobile ? (
        <LazyDialog
          part={glassModal}
          open={isOpen}
          onClose={close}
          mobileSheet={false}
          maxWidth={420}
          zIndex={99998}
          label={TITLE}
        >
          <div className="kx-glass-scope kx-date-box">{form}</div>
        </LazyDialog>
      ) : (
        isOpen && (
          <Popover
            anchor={anchor}
            onClose={close}
            align="end"
            label={TITLE}
            className="kx-card kx-glass-scope kx-date-pop"
          >
            {form}
          </Popover>
        )
      )}
    </div>
  )
}
