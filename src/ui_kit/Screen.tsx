import type { ComponentProps, ReactNode } from 'react'
import './Screen.css'

const box =
  (name: string) =>
  ({ className = '', ...attributes }: ComponentProps<'div'>) => (
    <div {...attributes} className={`${name} ${className}`} />
  )

/** A page of the workspace: its margins, and even gaps between what stands on it. */
export const Screen = box('kx-screen')
/** Search, tabs and filters in a row that wraps. */
export const Toolbar = box('kx-toolbar')
/** Figures side by side, all equally wide. */
export const Tiles = box('kx-tiles')

interface HeaderProps {
  title: ReactNode
  subtitle?: ReactNode
  /** The page's own controls. */
  children?: ReactNode
}
export const ScreenHeader = ({ title, subtitle, children }: HeaderProps) => (
  <header className="kx-screen-head">
    <div>
      <h1>{title}</h1>
      {subtitle && <p>{subtitle}</p>}
    </div>
    {children}
  </header>
)
