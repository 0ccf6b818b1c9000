import { useEffect, useRef } from 'react'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { isTyping } from '@/ui_kit/isTyping'
import { isLayerOpen } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useCover } from '@/ui_kit/useCover'
import { useModalHistory } from '@/ui_kit/useModalHistory'
import '@/ui_kit/orderPanel.css'
import { customerReturnPanel, fiscalReceiptBlock, orderTtnBlock, returnToStockPanel, waybillAhead } from '../cardParts'
import type { OrderSidePanelProps } from '../screenParts'
import { OrderCard } from './OrderCard'

// Fetched together with the panel: a next step that comes later would push everything down.
void orderTtnBlock.fetch()
void waybillAhead.fetch()
void fiscalReceiptBlock.fetch()
void returnToStockPanel.fetch()
void customerReturnPanel.fetch()

/**
 * Where a press leaves the panel open: rows, which open their own order, the bar of the selected ones, which would move
 * from under the pointer, a notice with its way back, the assistant, and a tablet's menu: the panel's step back in the history
 * would undo the way to another page.
 */
const KEEPS_OPEN = 'tr.row, .ord-card, .ord-bulk, .compact-bar, .toast-host, .gb-root, .gb-peek, [aria-modal]'

/** One order beside the list; on a phone, over it. */
export default function OrderSidePanel({ orderPk, onClose, ...rest }: OrderSidePanelProps) {
  const mobile = useIsMobile()
  const panel = useRef<HTMLElement>(null)
  const close = useRef(onClose)
  close.current = onClose
  useCover(panel, mobile, onClose)
  // On a tablet it hides most of the list: a swipe back is meant for the card, not for the page.
  useModalHistory(!mobile && NO_AUTO_KEYBOARD, onClose)

  useEffect(() => {
    const opener = document.activeElement
    // Whoever came by keyboard goes on in the panel, and returns to the row afterwards.
    if (!(opener instanceof HTMLElement) || isTyping() || !opener.matches('button:focus-visible')) return
    panel.current?.focus()
    return () => {
      // A search that ends the card keeps the cursor.
      if (document.activeElement === document.body) opener.focus({ preventScroll: true })
    }
  }, [])

  useEffect(() => {
    // On the document: the dialogs' own listener stands on the window and has not closed them yet.
    const handleKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented && !isTyping() && !isLayerOpen()) close.current()
    }
    const handlePress = ({ button, target }: MouseEvent) => {
      if (button === 0 && target instanceof Element && target.closest('.kx-main') && !target.closest(KEEPS_OPEN))
        close.current()
    }
    document.addEventListener('keydown', handleKey)
    document.addEventListener('mousedown', handlePress)
    return () => {
      document.removeEventListener('keydown', handleKey)
      document.removeEventListener('mousedown', handlePress)
    }
  }, [])

  return (
    <ThemedPortal>
      <section
        ref={panel}
        className={mobile ? 'kx-order-panel mobile' : 'kx-order-panel'}
        {...(mobile ? { role: 'dialog', 'aria-modal': true } : { role: 'complementary' })}
        aria-label="Замовлення"
        tabIndex={-1}
      >
        <OrderCard key={orderPk} orderPk={orderPk} mobile={mobile} onClose={onClose} {...rest} />
      </section>
    </ThemedPortal>
  )
}
