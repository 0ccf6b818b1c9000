/*
 * Places a small figure of the mascot beside elements that belong to other parts of the page. As
 * those are found by selector and not by React state, it looks for them every 300 ms and whenever
 * the body's classes change.
 */
import { useEffect, useState } from 'react'
import { holdBodyClass } from '@/ui_kit/layers'
import { moodFramePath } from '../advice'
import { pageBox } from './pageBox'

interface Peek {
  kind: 'support' | 'alerts'
  left: number
  top: number
}

/**
 * Support goes first; alerts count only while the assistant's panel is closed.
 */
function findPeek(isPanelOpen: boolean): Peek | null {
  const support = document.querySelector('[data-support-panel]')
  if (support) {
    const { left, top, height } = pageBox(support)
    // Sits 40% down the panel, but at least 150 above its bottom: a height of 600 gives 240, a
    // height of 200 gives 50 instead of 80.
    return { kind: 'support', left: Math.round(left - 60), top: Math.round(top + Math.min(height * 0.4, height - 150)) }
  }
  const alerts = isPanelOpen ? null : document.querySelector('[data-gb-toast]')
  if (!alerts) return null
  const { right, top, height } = pageBox(alerts)
  // A container without height shows no alerts, so there is nothing to look over.
  return height > 0 ? { kind: 'alerts', left: Math.round(right - 132), top: Math.round(top - 50) } : null
}

/** The mascot looks out from behind the support chat, or over the alerts of new orders. */
export function MascotPeek({ isPanelOpen }: { isPanelOpen: boolean }) {
  const [peek, setPeek] = useState<Peek | null>(null)
  useEffect(() => {
    function look() {
      const found = findPeek(isPanelOpen)
      // Each look builds a new object; handing back the known one when nothing has moved spares a
      // render.
      setPeek((known) => (JSON.stringify(known) === JSON.stringify(found) ? known : found))
    }
    const timer = setInterval(look, 300)
    const bodyClasses = new MutationObserver(look)
    bodyClasses.observe(document.body, { attributeFilter: ['class'] })
    return () => {
      clearInterval(timer)
      bodyClasses.disconnect()
    }
  }, [isPanelOpen])

  const isOverAlerts = peek?.kind === 'alerts'
  useEffect(() => (isOverAlerts ? holdBodyClass('kx-toast-peek') : undefined), [isOverAlerts])

  if (!peek) return null
  return (
    <div key={peek.kind} className="gb-peek" data-kind={peek.kind} style={{ left: peek.left, top: peek.top }}>
      <img src={moodFramePath(isOverAlerts ? 'wow' : 'peek')} alt="" />
    </div>
  )
}
