import { useEffect, useRef } from 'react'
import { playTwoTones } from '@/core/tones'

const playSupportChime = () => playTwoTones({ gap: 0.15, volume: 0.28, fade: 0.32 })

/** Sounds once for each reply newer than all before. `undefined`: not known yet; 0: support has never written. */
export function useReplyChime(lastReplyId: number | undefined) {
  const largest = useRef<number>(undefined)
  useEffect(() => {
    if (lastReplyId === undefined) return
    if (largest.current !== undefined && lastReplyId > largest.current) playSupportChime()
    largest.current = Math.max(largest.current ?? 0, lastReplyId)
  }, [lastReplyId])
}
