import { useLayoutEffect, useRef } from 'react'

/** For a bar that scrolls sideways on a phone: its current button stands in the middle. */
export function useCurrentInSight(place: number) {
  const ref = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const bar = ref.current
    const button = bar?.children[place]?.getBoundingClientRect()
    if (!bar || !button) return
    const { left, width } = bar.getBoundingClientRect()
    bar.scrollLeft += button.left - left - (width - button.width) / 2
  }, [place])
  return ref
}
