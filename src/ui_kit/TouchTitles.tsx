import { useEffect, useState } from 'react'
import { Popover } from './Popover'
import './TouchTitles.css'

const CONTROL = 'a, button, input, select, textarea, label, summary, iframe'

/** What a tap on it would tell: nothing where the tap does something, or where the title only repeats what is read anyway. */
function titledBy(pressed: Element): HTMLElement | null {
  const titled = pressed.closest<HTMLElement>('[title]:not([title=""])')
  if (!titled || pressed.closest(CONTROL) || getComputedStyle(pressed).cursor === 'pointer') return null
  const isWhole = titled.scrollWidth <= titled.clientWidth && titled.textContent.includes(titled.title)
  return isWhole ? null : titled
}

/** Browsers show a title to a mouse alone: a finger taps for it. */
export default function TouchTitles() {
  const [titled, setTitled] = useState<HTMLElement | null>(null)
  useEffect(() => {
    const hear = ({ pointerType, target }: PointerEvent) => {
      if (pointerType === 'touch' && target instanceof Element) setTitled(titledBy(target))
    }
    // On its way down: many a mark keeps its presses from the row around it.
    window.addEventListener('click', hear, true)
    return () => window.removeEventListener('click', hear, true)
  }, [])
  if (!titled) return null
  return (
    <Popover
      key={titled.title}
      anchor={titled}
      role="tooltip"
      align="center"
      takesFocus={false}
      className="kx-touch-title lg-card"
      onClose={() => setTitled(null)}
    >
      {titled.title}
    </Popover>
  )
}
