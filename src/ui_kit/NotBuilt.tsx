/*
 * Fills the place of a section with an icon, a title, a text and buttons that lead elsewhere. A
 * standard text stands in when no children are given, and the row of buttons is left out when
 * `ways` is empty.
 */
import type { ComponentType, ReactNode } from 'react'

type IconType = ComponentType<{ size?: number; strokeWidth?: number }>

interface Props {
  title: string
  icon: IconType
  children?: ReactNode
  /**
   * The label is also the React key of its button, so two ways in one list must not share it.
   */
  ways: { label: string; icon: IconType; onClick: () => void }[]
}

/** Says plainly that something is not built yet, and leads on to what is. */
export function NotBuilt({ title, icon: Icon, children, ways }: Props) {
  return (
    <section className="kx-not-built">
      <div className="kx-not-built-icon">
        <Icon size={26} strokeWidth={1.5} />
      </div>
      <h1>{title}</h1>
      <p>{children ?? 'Цей розділ ще готується. Щойно він запрацює, ви побачите його саме тут.'}</p>
      {ways.length > 0 && (
        <div className="kx-not-built-ways">
          {ways.map(({ label, icon: WayIcon, onClick }) => (
            <button key={label} type="button" className="lg-btn" onClick={onClick}>
              <WayIcon size={15} strokeWidth={1.8} />
              {label}
            </button>
          ))}
        </div>
      )}
    </section>
  )
}
