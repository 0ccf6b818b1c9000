import { useEffect, useState } from 'react'

const NOT_TYPED = ['button', 'checkbox', 'radio', 'file', 'submit', 'range', 'color']
const isTextField = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLInputElement
    ? !NOT_TYPED.includes(element.type)
    : element instanceof HTMLTextAreaElement || (element instanceof HTMLElement && element.isContentEditable)

/** `away`: somebody types elsewhere. Else, while typing in the assistant: the keyboard's height and what it leaves. */
type Keyboard = 'away' | { inset: number; visible: number } | null

function measure(): Keyboard {
  const field = document.activeElement
  if (!isTextField(field)) return null
  if (!field.closest('.gb-dock')) return 'away'
  const { height, offsetTop } = window.visualViewport ?? { height: innerHeight, offsetTop: 0 }
  return { inset: Math.max(0, Math.round(innerHeight - height - offsetTop)), visible: height }
}

/** A phone's on-screen keyboard. */
export function useKeyboard(isNarrow: boolean): Keyboard {
  const [keyboard, setKeyboard] = useState<Keyboard>(null)
  useEffect(() => {
    if (!isNarrow) return
    const listening = new AbortController()
    let timer: number | undefined
    const test = () => setKeyboard(measure())
    // Not at once when a field is left: the panel would move away under the finger that presses its button.
    function handleFocus() {
      clearTimeout(timer)
      if (isTextField(document.activeElement)) test()
      else timer = window.setTimeout(test, 250)
    }
    for (const name of ['focusin', 'focusout']) document.addEventListener(name, handleFocus, listening)
    for (const name of ['resize', 'scroll']) window.visualViewport?.addEventListener(name, test, listening)
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [isNarrow])
  return isNarrow ? keyboard : null
}
