import { Columns3 } from 'lucide-react'
import { useRef, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Popover } from '@/ui_kit/Popover'
import { COLUMN, type ColumnKey } from './columns'

interface Props {
  columns: readonly ColumnKey[]
  hidden: ReadonlySet<ColumnKey>
  onToggle: (key: ColumnKey) => void
  /** Only while the order is not the standard one. */
  onReset?: () => void
}

export function ColumnChooser({ columns, hidden, onToggle, onReset }: Props) {
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  return (
    <>
      <button
        ref={button}
        type="button"
        className="ord-head-button"
        title="Які колонки показувати"
        aria-label="Колонки таблиці"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Columns3 size={13} />
      </button>
      {isOpen && (
        <Popover
          anchor={button}
          onClose={() => setOpen(false)}
          label="Колонки таблиці"
          className="ord-columns"
          style={{ maxWidth: 250 }}
        >
          <h3>Колонки</h3>
          {columns.map((key) => (
            // biome-ignore lint/a11y/noStaticElementInteractions: a press beside the box means the box
            // biome-ignore lint/a11y/useKeyWithClickEvents: the box itself answers the keyboard
            <div key={key} className="ord-column" onClick={() => onToggle(key)}>
              <KXCheck checked={!hidden.has(key)} onChange={() => onToggle(key)} ariaLabel={COLUMN[key].title} />
              {COLUMN[key].title}
            </div>
          ))}
          <p>Щоб поміняти колонки місцями, перетягніть заголовок у таблиці.</p>
          {onReset && <Button onClick={onReset}>Повернути стандартний порядок</Button>}
        </Popover>
      )}
    </>
  )
}
