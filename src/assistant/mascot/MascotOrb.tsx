import { useEffect, useRef, useState } from 'react'
import { move } from '@/ui_kit/movement'
import { MASCOT_MOODS, type Mood, moodFramePath } from '../advice'
import './mascot.css'

interface Props {
  mood?: Mood
  talking?: boolean
  size?: number
  badge?: boolean
  label?: string
  flip?: boolean
  onClick: () => void
}

const HOP = [
  { transform: 'none' },
  { transform: 'translateY(-6px) scaleY(1.05)' },
  { transform: 'scaleY(0.96)' },
  { transform: 'none' },
]

/** All frames lie on top of each other, so a change of mood never waits for a picture. */
export function MascotOrb({ mood = 'idle', talking, size = 64, badge, label = 'Помічник', flip, onClick }: Props) {
  const figure = useRef<HTMLSpanElement>(null)
  // On a slow network its red dot would hang over the page alone.
  const [isDrawn, setDrawn] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it hops at every change of mood
  useEffect(() => {
    if (figure.current) move(figure.current, HOP, { duration: 450, easing: 'ease-out' })
  }, [mood])
  return (
    <button
      type="button"
      className="gb-orb"
      aria-label={label}
      data-mood={mood}
      data-talking={talking || undefined}
      data-flip={flip || undefined}
      style={{ width: size, height: size }}
      onClick={onClick}
    >
      <span ref={figure}>
        {MASCOT_MOODS.map((one) => (
          <img
            key={one}
            src={moodFramePath(one)}
            alt=""
            draggable={false}
            data-shown={one === mood || undefined}
            onLoad={() => setDrawn(true)}
          />
        ))}
        {badge && isDrawn && <i />}
      </span>
    </button>
  )
}
