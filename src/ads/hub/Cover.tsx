import { type ComponentProps, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { addDialog } from '@/ui_kit/layers'

/** A layer over the whole hub: it keeps the focus, and Escape closes it. */
export function Cover({ onClose, className, ...attributes }: ComponentProps<'div'> & { onClose: () => void }) {
  const layer = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  useLayoutEffect(() => {
    if (layer.current) return addDialog({ element: layer.current, onClose: () => close() })
  }, [])
  return <div ref={layer} role="dialog" aria-modal tabIndex={-1} className={`ah-cover ${className}`} {...attributes} />
}
