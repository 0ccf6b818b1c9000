import { useEffect, useRef } from 'react'
import { userScopedKey } from '@/core/api/browserSession'
import { readText, writeText } from '@/core/storage'
import { playTwoTones } from '@/core/tones'

/** Every window hears of the reply by itself: the first one that can sound does, and says so to the others. */
function chimeOnce(replyId: number) {
  const key = userScopedKey('kx_support_chimed')
  if (replyId <= Number(readText(key))) return
  if (playTwoTones({ gap: 0.15, volume: 0.28, fade: 0.32 })) writeText(key, String(replyId))
}

/** Sounds once for each reply newer than all before. `undefined`: not known yet; 0: support has never written. */
export function useReplyChime(lastReplyId: number | undefined) {
  const largest = useRef<number>(undefined)
  useEffect(() => {
    if (lastReplyId === undefined) return
    if (largest.current !== undefined && lastReplyId > largest.current) chimeOnce(lastReplyId)
    largest.current = Math.max(largest.current ?? 0, lastReplyId)
  }, [lastReplyId])
}
