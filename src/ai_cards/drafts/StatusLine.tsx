/*
 * Draws the state of one draft on one platform from a ready `line`, without state or rules of its
 * own. The key present in `action` decides the control: `button` publishes, `need` leads to the
 * field to fill in, and `lack` is plain text. Clicks go back to the row through `onPublish` and
 * `onNeed`.
 */
import { CircleAlert, CircleCheck, Clock } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { BusyIcon } from '../builder/BusyIcon'
import { NO_PRICE, type PlatformStatusLine } from './statusLines'

/**
 * Looked up by `kind`, so each kind needs an entry. 'warn' and 'fail' share an icon and are told
 * apart by `data-kind`.
 */
const ICONS = { none: null, busy: Clock, done: CircleCheck, warn: CircleAlert, fail: CircleAlert }

interface Props {
  line: PlatformStatusLine
  /**
   * Disables both ways of publishing; the link to a needed field still works.
   */
  isLocked: boolean
  /**
   * False comes from the main button, true from the `alt` link.
   */
  onPublish: (toOtherShop: boolean) => void
  onNeed: (field: 'price' | 'sku') => void
}

export function StatusLine({ line, isLocked, onPublish, onNeed }: Props) {
  // Both `hint` and `quiet` may be shown below the price, but the tooltip takes only one, with
  // `hint` first.
  const { kind, action, note, hint, quiet } = line
  const icon = ICONS[kind]
  return (
    <div className="ai-status" data-platform={line.key}>
      <b>{line.name}</b>
      <div>
        <span className="ai-alert" data-kind={kind} title={hint || quiet || undefined}>
          {icon && <BusyIcon icon={icon} isBusy={kind === 'busy' && !line.still} />}
          {line.label}
        </span>
        {line.where && <p className="ai-quiet">{line.where}</p>}
      </div>
      <div className="ai-line">
        {action && 'button' in action && (
          <Button
            kind={action.isGhost ? 'ghost' : undefined}
            className={action.isGhost ? undefined : 'ai-publish'}
            disabled={isLocked}
            onClick={() => onPublish(false)}
          >
            {action.button}
          </Button>
        )}
        {action && 'need' in action && (
          <button type="button" className="kx-op-link" data-kind="warn" onClick={() => onNeed(action.need)}>
            {action.text}
          </button>
        )}
        {action && 'lack' in action && <span data-kind="warn">{action.lack}</span>}
        {line.alt && (
          <button type="button" className="kx-op-link" disabled={isLocked} onClick={() => onPublish(true)}>
            {line.alt}
          </button>
        )}
      </div>
      <div>
        <span className={line.price === NO_PRICE ? 'ai-wide-only' : undefined}>{line.price}</span>
        {note && <span data-kind={note.isWarning ? 'warn' : 'none'}> · {note.text}</span>}
        {hint && <p data-kind={kind}>{hint}</p>}
        {quiet && <p className="ai-quiet">{quiet}</p>}
      </div>
    </div>
  )
}
