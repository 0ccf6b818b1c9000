import { Check, Sparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import './strips.css'

interface Content {
  children: ReactNode
}

/** A small drawn picture of the workspace, at the top of a card with the class `kx-strip-card`. */
export function DemoStrip({ gap = 5, children }: Content & { gap?: number }) {
  return (
    <div className="kx-strip" aria-hidden>
      <div className="kx-st-in" style={{ gap }}>
        {children}
      </div>
    </div>
  )
}

export function StripLogo({ name, ext = 'svg' }: { name: string; ext?: string }) {
  return <img className="kx-st-ico" src={`/brands/official/${name}.${ext}`} alt="" loading="lazy" decoding="async" />
}

export const StripPill = ({ acc, children }: Content & { acc?: boolean }) => (
  <span className={acc ? 'kx-st-pill kx-st-acc' : 'kx-st-pill'}>{children}</span>
)
export const StripCheck = ({ size = 12 }: { size?: number }) => (
  <Check className="kx-st-ck" size={size} strokeWidth={2.6} />
)
export const StripSpark = ({ size = 12 }: { size?: number }) => <Sparkles className="kx-st-ck" size={size} />
export const StripDone = ({ children }: Content) => (
  <StripPill acc>
    <StripCheck size={9} />
    {children}
  </StripPill>
)
export const StripAiPill = ({ children }: Content) => (
  <StripPill acc>
    <StripSpark size={9} />
    {children}
  </StripPill>
)

export const StripRow = ({ look, children }: Content & { look?: 'tall' | 'low' | 'chosen' }) => (
  <div className="kx-st-row" data-look={look}>
    {children}
  </div>
)
export const StripLine = ({ children }: Content) => <div className="kx-st-flat">{children}</div>
export const StripColumn = ({ children }: Content) => <div className="kx-st-col">{children}</div>
export const StripTile = ({ children }: Content) => <div className="kx-st-tile">{children}</div>
export const StripSpacer = () => <span className="kx-st-sp" />

export const StripTitle = ({ children }: Content) => <span className="kx-st-t">{children}</span>
export const StripDim = ({ children }: Content) => <span className="kx-st-d">{children}</span>
export const StripNum = ({ acc, children }: Content & { acc?: boolean }) => (
  <span className={acc ? 'kx-st-n kx-st-ck' : 'kx-st-n'}>{children}</span>
)
export const StripLabel = ({ children }: Content) => <span className="kx-st-lbl">{children}</span>
export const StripButton = ({ children }: Content) => <span className="kx-st-glass">{children}</span>
export const StripAvatar = ({ children }: Content) => <span className="kx-st-av">{children}</span>
export const StripBubble = ({ side, children }: Content & { side: 'in' | 'out' }) => (
  <span className={`kx-st-bub ${side}`}>{children}</span>
)

export const StripBar = ({ percent }: { percent: number }) => (
  <span className="kx-st-bar">
    <i style={{ width: `${percent}%` }} />
  </span>
)
/** The product that the strips speak of: as the seller took it, or as its card shows it. */
export const StripPhoto = ({ size, isOwn }: { size: number; isOwn?: boolean }) => (
  <img
    className="kx-st-ph"
    src={`/promo/mug/${isOwn ? 'own' : 'studio'}.webp`}
    alt=""
    width={size}
    height={size}
    loading="lazy"
    decoding="async"
  />
)
/** Grey bars that stand for lines of text, by their widths in percent. */
export const StripText = ({ widths }: { widths: number[] }) =>
  widths.map((width) => <i key={width} className="kx-st-ln" style={{ width: `${width}%` }} />)
