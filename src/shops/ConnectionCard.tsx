import { type ComponentProps, createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { ConnectedBadge } from '@/ui_kit/ConnectedBadge'
import { IntegrationCard } from '@/ui_kit/IntegrationCard'
import { pressMainButton } from './cardWrite'
import './cards.css'

/** Whether the editor was opened for this very card. */
export const IsAskedContext = createContext(false)

interface Props
  extends Pick<ComponentProps<typeof IntegrationCard>, 'brand' | 'brands' | 'icon' | 'accent' | 'footer'> {
  title: string
  subtitle: string
  isConnected: boolean
  /** The line of the folded card. */
  summary: ReactNode
  expandLabel?: string
  /** For cards that read more once they are open, or open a dialog instead. */
  onExpand?: () => void
  /** With it the card can be folded again; it stands beside that button. */
  foldNote?: string
  children?: ReactNode
}

/** A connection of the shop: one calm line until it is opened; then it stays open as long as the editor. */
export function ConnectionCard({
  isConnected,
  summary,
  expandLabel = isConnected ? 'Змінити' : 'Заповнити',
  onExpand,
  foldNote,
  children,
  ...looks
}: Props) {
  const isAsked = useContext(IsAskedContext)
  const [isOpen, setOpen] = useState(false)
  if (isAsked && !isOpen && children) setOpen(true)

  return (
    <IntegrationCard
      {...looks}
      status={isConnected && <ConnectedBadge />}
      summaryLine={summary}
      expandLabel={expandLabel}
      collapsed={!isOpen}
      onExpand={() => {
        onExpand?.()
        if (children) setOpen(true)
      }}
    >
      <CardBody>
        {children}
        {foldNote && (
          <div className="shop-fold">
            <Button kind="ghost" onClick={() => setOpen(false)}>
              Згорнути
            </Button>
            <p className="shop-hint">{foldNote}</p>
          </div>
        )}
      </CardBody>
    </IntegrationCard>
  )
}

/** The button that opened the card is gone: the first field takes the focus over. */
function CardBody({ children }: { children: ReactNode }) {
  const body = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const field = body.current?.querySelector<HTMLElement>('input, textarea, select')
    const target = NO_AUTO_KEYBOARD ? null : field
    ;(target ?? body.current)?.focus({ preventScroll: true })
  }, [])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the fields
    <div ref={body} className="shop-card-body" tabIndex={-1} data-fields onKeyDown={pressMainButton}>
      {children}
    </div>
  )
}
