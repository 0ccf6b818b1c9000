/*
 * Lays out the side panel that the user drawers share: a header with a close button above a
 * scrolling body, all inside `Layer`, which brings the focus handling and the ways to close.
 */
import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { AdminLabel, IconButton, Layer } from '../consoleParts'
import './drawers.css'

interface Props {
  caption?: string
  title: string
  subtitle: string
  isWide?: boolean
  onClose: () => void
  children: ReactNode
}

/**
 * Screen readers hear the caption as the dialog's name, or the subtitle when there is no caption,
 * so `subtitle` should make sense alone.
 */
export const Drawer = ({ caption, title, subtitle, isWide, onClose, children }: Props) => (
  <Layer label={caption ?? subtitle} className={`adm-drawer ${isWide ? 'wide' : ''}`} onClose={onClose}>
    <header className="adm-row">
      <div className="adm-stack adm-grow">
        {caption && <AdminLabel inline>{caption}</AdminLabel>}
        <h2 className="adm-cut">{title}</h2>
        <p className="adm-dim">{subtitle}</p>
      </div>
      <IconButton icon={X} title="Закрити" onClick={onClose} />
    </header>
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: else the keyboard could not scroll it */}
    <div className="adm-drawer-body" tabIndex={0}>
      {children}
    </div>
  </Layer>
)
