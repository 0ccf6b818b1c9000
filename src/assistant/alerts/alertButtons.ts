/*
 * Turns an alert into labelled action codes: a waiting buyer comes first, then orders split by
 * marketplace, then the alert's own one or two actions.
 */
import { channelLabel, isMarketplace } from '@/core/vocab/channels'
import type { AssistantAction, AssistantAlert } from '../advice'

/** The first is the main one. Orders are counted, and so opened, by marketplace. */
export function alertButtons({ label, go, label2 = '', go2, reply, by = {} }: AssistantAlert): AssistantAction[] {
  if (reply)
    return [
      { label: 'Відповісти тут', go: `reply:${reply}` },
      { label, go },
    ]
  // Marketplaces with a zero count are dropped; if none is left, the plain buttons are used.
  const counted = go.startsWith('orders:') ? Object.entries(by).filter(([, count]) => count > 0) : []
  if (counted.length === 0) return [{ label, go }, ...(go2 ? [{ label: label2, go: go2 }] : [])]
  return counted.map(([key, count]) => {
    const name = isMarketplace(key) ? channelLabel(key) : key
    // For `orders:new` with prom 3 and olx 2 the codes are `orders:new:prom` and `orders:new:olx`,
    // each label carrying its count. A single marketplace keeps the alert's own label and adds the
    // name.
    return { label: counted.length === 1 ? `${label} · ${name}` : `${name} · ${count}`, go: `${go}:${key}` }
  })
}
