import { RefreshCw } from 'lucide-react'
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import { haptic } from '../native'

const PULL_TRIGGER = 70
const LONGEST_PULL = 110
const RESTING_HEIGHT = 44

/** The tab's scroll area. Pulled down from its very top, it reads the tab anew. */
export function PullToRefresh({ onRefresh, children }: { onRefresh: () => Promise<void>; children: ReactNode }) {
  // The pull is kept here too: a quick finger lifts before its last move is drawn.
  const gesture = useRef<{ x: number; y: number; isActive: boolean; pull: number }>(null)
  const [pull, setPull] = useState(0)
  const [isRefreshing, setRefreshing] = useState(false)

  function handleStart({ touches, currentTarget, target }: TouchEvent) {
    const finger = touches.length === 1 ? touches[0] : undefined
    // React lets the touches of a pop-over rise to here, though it lies elsewhere on the page.
    const isOurs = target instanceof Node && currentTarget.contains(target)
    const isAtTop = currentTarget.scrollTop <= 0 && window.scrollY <= 0
    const mayPull = finger && isOurs && isAtTop && !isRefreshing
    gesture.current = mayPull ? { x: finger.clientX, y: finger.clientY, isActive: false, pull: 0 } : null
  }
  function handleMove({ touches }: TouchEvent) {
    const [from, finger] = [gesture.current, touches[0]]
    if (!from || !finger) return
    const [dx, dy] = [Math.abs(finger.clientX - from.x), finger.clientY - from.y]
    if (!from.isActive && (dy < 8 || dx > dy)) {
      if (dy < -4 || dx > 12) gesture.current = null
      return
    }
    from.isActive = true
    from.pull = Math.max(0, Math.min(dy / 2, LONGEST_PULL))
    setPull(from.pull)
  }
  async function handleEnd() {
    const pulled = gesture.current?.pull ?? 0
    gesture.current = null
    setPull(0)
    if (pulled < PULL_TRIGGER) return
    haptic()
    setRefreshing(true)
    await onRefresh().catch(() => {})
    setRefreshing(false)
  }

  const hint = pull >= PULL_TRIGGER ? 'Відпустіть, щоб оновити' : 'Потягніть, щоб оновити'
  return (
    <main
      className="ph-scroll"
      onTouchStart={handleStart}
      onTouchMove={handleMove}
      onTouchEnd={handleEnd}
      onTouchCancel={handleEnd}
    >
      <div
        className="ph-pull"
        aria-hidden={!isRefreshing}
        data-state={isRefreshing ? 'refreshing' : pull > 0 ? 'held' : undefined}
        style={{ height: isRefreshing ? RESTING_HEIGHT : pull }}
      >
        <RefreshCw size={16} style={{ rotate: `${pull * 4}deg` }} aria-hidden />
        {isRefreshing ? 'Оновлюю…' : hint}
      </div>
      <div className="ph-stack">{children}</div>
    </main>
  )
}
