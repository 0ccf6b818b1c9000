import { focusInPlaceOf, noteTrail } from './focusPlace'

/**
 * A control that goes, or rests while it works, leaves the focus to nobody. For whoever works by keyboard it stays in
 * that place, and comes back to a control that works again.
 */
export function keepFocus(): () => void {
  let isKeyboard = false
  let control: HTMLElement | undefined
  // A frame later: whoever knows a better place for the focus goes first.
  const changes = new MutationObserver(() => requestAnimationFrame(recover))

  function recover() {
    if (!isKeyboard || !control || document.activeElement !== document.body) return
    if (control.isConnected) control.focus({ preventScroll: true })
    else focusInPlaceOf(control)
  }
  function watch(focused: EventTarget | null) {
    if (!isKeyboard || !(focused instanceof HTMLElement) || focused === document.body) return
    control = focused
    const trail = noteTrail(control)
    changes.disconnect()
    changes.observe(control, { attributeFilter: ['disabled'] })
    for (const { parent } of trail) changes.observe(parent, { childList: true })
  }
  function handleKey() {
    isKeyboard = true
    if (document.activeElement !== control) watch(document.activeElement)
  }
  function handlePress() {
    isKeyboard = false
    control = undefined
    changes.disconnect()
  }

  const end = new AbortController()
  const early = { capture: true, signal: end.signal }
  document.addEventListener('keydown', handleKey, early)
  document.addEventListener('pointerdown', handlePress, early)
  document.addEventListener('focusin', ({ target }) => watch(target), early)
  return () => {
    end.abort()
    changes.disconnect()
  }
}
