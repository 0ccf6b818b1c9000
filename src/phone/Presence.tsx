import { createContext, type ReactElement, use, useEffect, useState } from 'react'

export const LEAVING_MS = 240

const Leaving = createContext(false)
/** True for what has been closed, and is only on the screen until it has slid away. */
export const useIsLeaving = () => use(Leaving)

/** Keeps its child for a moment after that has gone: `<Presence>{isOpen && <SomeSheet />}</Presence>`. */
export function Presence({ children }: { children: ReactElement | false | null | undefined }) {
  const isParentLeaving = useIsLeaving()
  const child = children || null
  const [kept, setKept] = useState({ child, isOpen: child !== null, opening: 0 })
  // What is opened again while it is still leaving starts anew.
  if (child && child !== kept.child) setKept({ child, isOpen: true, opening: kept.opening + (kept.isOpen ? 0 : 1) })
  if (!child && kept.isOpen) setKept({ ...kept, isOpen: false })

  const isLeaving = !child && kept.child !== null
  useEffect(() => {
    if (!isLeaving) return
    const timer = setTimeout(() => setKept((last) => ({ ...last, child: null })), LEAVING_MS)
    return () => clearTimeout(timer)
  }, [isLeaving])

  return (
    <Leaving key={kept.opening} value={isLeaving || isParentLeaving}>
      {child ?? kept.child}
    </Leaving>
  )
}
