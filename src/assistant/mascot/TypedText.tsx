import { useEffect, useState } from 'react'
import { prefersStillness } from '@/ui_kit/movement'

export function useTypedText(text: string, tick = 14) {
  const [progress, setProgress] = useState({ text, count: 0 })
  const count = prefersStillness() ? text.length : progress.text === text ? progress.count : 0
  const isTyping = count < text.length
  useEffect(() => {
    if (!isTyping) return
    const timer = setInterval(
      () => setProgress((now) => ({ text, count: (now.text === text ? now.count : 0) + 2 })),
      tick,
    )
    return () => clearInterval(timer)
  }, [text, tick, isTyping])
  return { typed: text.slice(0, count), isTyping }
}

/** Has its final height from the start: the style sheet lays an unseen copy of the whole text under it. */
export function TypedText({ text }: { text: string }) {
  const { typed, isTyping } = useTypedText(text)
  return (
    <p className="gb-typed" data-text={text} aria-live="polite" aria-busy={isTyping}>
      <span>{typed}</span>
    </p>
  )
}
