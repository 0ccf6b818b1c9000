import { focusPlace } from './focusPlace'

interface Props {
  /** Selector of the place where Tab goes on. */
  to: string
  children: string
}
/** Takes the keyboard past a long row of controls. It shows only while it has the focus. */
export function SkipLink({ to, children }: Props) {
  function skip() {
    const place = document.querySelector<HTMLElement>(to)
    if (place) focusPlace(place, { preventScroll: true })
  }
  return (
    <button type="button" className="kx-skip" onClick={skip}>
      {children}
    </button>
  )
}
