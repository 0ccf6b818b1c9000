/**
 * Like `setTimeout`, for what somebody is to read: while the page is hidden its time stands still, and begins anew when
 * it is seen again. Returns the function that calls it off.
 */
export function afterSeen(done: () => void, ms: number): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  function begin() {
    clearTimeout(timer)
    if (!document.hidden) timer = setTimeout(end, ms)
  }
  function cancel() {
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', begin)
  }
  function end() {
    cancel()
    done()
  }
  document.addEventListener('visibilitychange', begin)
  begin()
  return cancel
}
