import { type ComponentProps, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { addDialog } from '@/ui_kit/layers'
import { useModalHistory } from '@/ui_kit/useModalHistory'

/** A layer over the whole hub: it keeps the focus, and Escape and Back close it. */
export function Cover({ onClose, className, ...attributes }: ComponentProps<'div'> & { onClose: () => unknown }) {
  const layer = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  useModalHistory(true, onClose)
  useLayoutEffect(() => {
    if (layer.current) return addDialog({ element: layer.current, onClose: () => close() })
  }, [])
  return <div ref={layer} role="dialog" aria-modal tabIndex={-1} className={`ah-cover ${className}`} {...attributes} />
}
