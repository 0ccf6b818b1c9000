import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { BubbleList } from '@/ui_kit/Bubble'
import { useKeyboardHeight } from '../useKeyboardHeight'

interface Props {
  count: number
  /** Else a reader who has scrolled back is left there. */
  followsAlways?: boolean
  children: ReactNode
}
const NEAR_END_PX = 120

/** The messages of a conversation, brought to their end by a new one and by the keyboard. */
export function MessageList({ count, followsAlways, children }: Props) {
  const box = useRef<HTMLDivElement>(null)
  const keyboard = useKeyboardHeight()
  // The list scrolls from its end: there it stands at 0.
  useLayoutEffect(() => {
    const list = box.current?.firstElementChild
    if (list && count > 0 && (followsAlways || -list.scrollTop < NEAR_END_PX)) list.scrollTo({ top: 0 })
  }, [count, followsAlways])
  useEffect(() => {
    if (keyboard > 0) box.current?.firstElementChild?.scrollTo({ top: 0, behavior: 'smooth' })
  }, [keyboard])
  return (
    <div ref={box} className="pw-messages">
      <BubbleList label="Повідомлення">{children}</BubbleList>
    </div>
  )
}
