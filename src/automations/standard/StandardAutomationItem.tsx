import { ChevronDown } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Pill } from '@/ui_kit/Pill'
import { ItemIconBox } from '../parts/pieces'
import type { StandardItem } from './catalogue'
import type { ItemState } from './itemStates'

export interface ItemProps {
  item: StandardItem
  state: ItemState
  mobile: boolean
  /** It is an alert, and the seller has neither a chat nor a phone for it. */
  nowhere: boolean
  error: string | null
  onSwitch: (isOn: boolean) => void
  /** Shown while the panel is closed. */
  summary?: ReactNode
  panel?: ReactNode
}

export function StandardAutomationItem({ item, state, mobile, nowhere, error, onSwitch, summary, panel }: ItemProps) {
  // Undefined until the panel is first opened. A folded one stays mounted: it holds what was typed and not yet saved.
  const [isOpen, setOpen] = useState<boolean>()
  return (
    <li className="auto-item" aria-label={item.title} data-off={(!state.isOn && !isOpen) || undefined}>
      <ItemIconBox icon={item.icon} isOn={state.isOn} />
      <div className="auto-title">
        <b>{item.title}</b>
        <StatePill state={state} nowhere={nowhere} />
      </div>
      <div className="auto-controls">
        {panel && (
          <Button
            kind="ghost"
            className="auto-fold"
            aria-label="Налаштувати"
            aria-expanded={isOpen ?? false}
            onClick={() => setOpen(!isOpen)}
          >
            {!mobile && 'Налаштувати'}
            <ChevronDown size={14} />
          </Button>
        )}
        <LGToggle on={state.isOn} disabled={state.isDisabled} ariaLabel={item.title} onChange={onSwitch} />
      </div>
      <div className="auto-desc">
        <p>{item.desc}</p>
        {!isOpen && summary}
      </div>
      {isOpen !== undefined && (
        <div className="auto-under" hidden={!isOpen}>
          {panel}
        </div>
      )}
      <ErrorNote className="auto-under" error={error} />
    </li>
  )
}

function StatePill({ state: { isOn, status, lack, isDisabled }, nowhere }: Pick<ItemProps, 'state' | 'nowhere'>) {
  if (lack) return <Pill tone="warning">{lack}</Pill>
  if (isOn && nowhere) return <Pill tone="warning">Нікуди не надходить</Pill>
  if (isOn) return <Pill tone="positive">{status ? `Працює · ${status}` : 'Працює'}</Pill>
  return status && <Pill tone={isDisabled ? 'warning' : 'neutral'}>{status}</Pill>
}
