/*
 * Shows one picture on a dark layer over the page, with buttons to download and to close it.
 * `LightboxLayer` does the dialog's work and can hold other content too: it registers with the
 * shared layers, ties into the browser history and closes on a press beside the content. Each of
 * these ways out ends in the caller's `onClose`, which has to unmount the layer.
 */
import { Download, X } from 'lucide-react'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import { addDialog } from './layers'
import { ThemedPortal } from './ThemedPortal'
import { useModalHistory } from './useModalHistory'
import { usePressBeside } from './usePressBeside'
import './PictureViewer.css'

interface Picture {
  src: string
  name?: string
  onClose: () => void
}
export default function PictureViewer({ src, name, onClose }: Picture) {
  // Browsers ignore `download` for a file from another origin and follow the link instead; the new
  // tab keeps the page open then.
  return (
    <LightboxLayer name={name} onClose={onClose}>
      <img src={src} alt={name ?? ''} />
      <a
        className="kx-lightbox-button"
        style={{ right: 68 }}
        title="Завантажити"
        aria-label="Завантажити"
        href={src}
        download={name ?? ''}
        target="_blank"
        rel="noopener noreferrer"
      >
        <Download size={18} />
      </a>
      <button
        type="button"
        className="kx-lightbox-button"
        style={{ right: 18 }}
        title="Закрити (Esc)"
        aria-label="Закрити"
        onClick={onClose}
      >
        <X size={20} />
      </button>
    </LightboxLayer>
  )
}

interface LayerProps {
  name?: string
  className?: string
  onClose: () => void
  children: ReactNode
}
/** The dark layer that a picture is shown on. */
export function LightboxLayer({ name, className = '', onClose, children }: LayerProps) {
  const layer = useRef<HTMLDivElement>(null)
  // Read during the first render, before the layer can take the focus, and kept unchanged
  // afterwards.
  const [opener] = useState(() => document.activeElement)
  // Holds the newest `onClose`, so a caller may pass a new function on each render without the
  // layer being registered anew.
  const latest = useRef(onClose)
  latest.current = onClose
  useModalHistory(useIsMobile(), onClose)
  // What `addDialog` returns serves as the effect's cleanup, so the registration ends with the
  // layer.
  useLayoutEffect(() => {
    if (layer.current) return addDialog({ element: layer.current, onClose: () => latest.current(), opener })
  }, [opener])
  return (
    <ThemedPortal>
      <div
        ref={layer}
        role="dialog"
        aria-modal
        aria-label={name || 'Фото'}
        tabIndex={-1}
        className={`kx-lightbox ${className}`}
        {...usePressBeside(onClose)}
      >
        {children}
      </div>
    </ThemedPortal>
  )
}
