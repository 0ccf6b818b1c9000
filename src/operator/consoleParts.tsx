import { ChevronDown, type LucideIcon } from 'lucide-react'
import { type ComponentProps, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { useIsMobile } from '@/core/useIsMobile'
import { Button as KitButton } from '@/ui_kit/Button'
import { addDialog, closeTopLayer } from '@/ui_kit/layers'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useModalHistory } from '@/ui_kit/useModalHistory'

export const consolePortal = (content: ReactNode) => <ThemedPortal>{content}</ThemedPortal>

export const AdminLabel = ({ inline, children }: { inline?: boolean; children: ReactNode }) => (
  <h3 className="adm-lbl" data-inline={inline || undefined}>
    {children}
  </h3>
)

interface ButtonProps extends ComponentProps<typeof KitButton> {
  /** Makes it a toggle. */
  isOn?: boolean
}
export const Button = ({ isOn, className = '', ...button }: ButtonProps) => (
  <KitButton
    size="lg"
    kind={isOn ? 'selected' : undefined}
    className={`adm-sm ${className}`}
    aria-pressed={isOn}
    {...button}
  />
)
export const IconButton = ({ title, className = '', ...props }: ButtonProps & { title: string }) => (
  <Button title={title} aria-label={title} {...props} className={`adm-ib ${className}`} />
)

interface ToggleProps<Key> {
  options: readonly (readonly [Key, ReactNode])[]
  value: Key
  onChange: (key: Key) => void
}
/** A row of pills, one of them on. */
export const PillToggles = <Key extends string | number>({ options, value, onChange }: ToggleProps<Key>) => (
  <div className="adm-seg">
    {options.map(([key, label]) => (
      <Button key={key} isOn={key === value} onClick={() => onChange(key)}>
        {label}
      </Button>
    ))}
  </div>
)

export const UnreadCount = ({ count = 0 }: { count?: number }) =>
  count > 0 && <span className="adm-count">{count}</span>

interface FoldProps {
  icon: LucideIcon
  title: string
  isOpen: boolean
  onToggle: () => void
  /** "розгорнути" and "згорнути" stand beside the chevron. */
  hasWords?: boolean
  children: ReactNode
}
/** A card whose head opens and closes it. */
export const Fold = ({ icon: Icon, title, isOpen, onToggle, hasWords, children }: FoldProps) => (
  <section className="kx-card adm-card" aria-label={title}>
    <button type="button" className="adm-fold" aria-expanded={isOpen} onClick={onToggle}>
      <Icon size={16} aria-hidden />
      <b>{title}</b>
      {hasWords && <span className="adm-dim">{isOpen ? 'згорнути' : 'розгорнути'}</span>}
      <ChevronDown size={16} className="adm-chevron" aria-hidden />
    </button>
    {isOpen && children}
  </section>
)

/** Open unless this browser has been told otherwise. */
export function useKeptFold(key: 'admin_leads_collapsed' | 'admin_funnel_collapsed') {
  const [isOpen, setOpen] = useState(() => readText(key) !== '1')
  function onToggle() {
    writeText(key, isOpen ? '1' : '0')
    setOpen(!isOpen)
  }
  return { isOpen, onToggle }
}

/** In place of a block that is hidden until its answer is in: a failure must not look like "nothing to do". */
export const UnreadBlock = ({ read, what }: { read: { error?: unknown; mutate: () => unknown }; what: string }) =>
  read.error ? (
    <ReadProblem tone="negative" onRetry={() => read.mutate()}>
      Не вдалося завантажити {what}.
    </ReadProblem>
  ) : null

interface LayerProps {
  label: string
  className: string
  onClose: () => void
  children: ReactNode
}
/** What covers the page: it holds the focus, and closes by Escape, a press beside it or a phone's Back. */
export function Layer({ label, className, onClose, children }: LayerProps) {
  const panel = useRef<HTMLDivElement>(null)
  const close = useRef(onClose)
  close.current = onClose
  useLayoutEffect(() => {
    if (panel.current) return addDialog({ element: panel.current, onClose: () => close.current() })
  }, [])
  useModalHistory(useIsMobile(), closeTopLayer)
  return consolePortal(
    <div className={`adm-layer ${className}`}>
      <div className="adm-backdrop" aria-hidden onClick={onClose} />
      <div ref={panel} role="dialog" aria-modal aria-label={label} tabIndex={-1}>
        {children}
      </div>
    </div>,
  )
}

/** The `ref` of a field that appears in place of the button that was pressed. */
export const focusOnce = (field: HTMLElement | null) => field?.focus()
