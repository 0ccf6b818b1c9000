/** Who hears of a change in what lives outside of rendering; `listen` is what `useSyncExternalStore` asks for. */
export function makeHearers() {
  const hearers = new Set<() => void>()
  return {
    listen(hear: () => void) {
      hearers.add(hear)
      return () => void hearers.delete(hear)
    },
    tell() {
      for (const hear of hearers) hear()
    },
    isAnyone: () => hearers.size > 0,
  }
}
