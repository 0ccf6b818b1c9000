import { type ComponentProps, useLayoutEffect, useRef } from 'react'

interface Props extends Omit<ComponentProps<'input'>, 'type' | 'ref'> {
  visible: boolean
}

/** A secret that can be shown. The button that shows it takes the focus for a moment: typing goes on where it was. */
export function PasswordInput({ visible, onFocus, onBlur, onSelect, ...field }: Props) {
  const input = useRef<HTMLInputElement>(null)
  const seen = useRef({ visible, hasFocus: false, leftAt: 0, caret: null as number | null })

  useLayoutEffect(() => {
    const state = seen.current
    const element = input.current
    if (state.visible === visible || !element) return
    state.visible = visible
    if (!state.hasFocus && performance.now() - state.leftAt > 1_500) return
    const place = state.caret ?? element.value.length
    element.focus({ preventScroll: true })
    element.setSelectionRange(place, place)
  }, [visible])

  return (
    <input
      {...field}
      ref={input}
      type={visible ? 'text' : 'password'}
      onFocus={(event) => {
        seen.current.hasFocus = true
        onFocus?.(event)
      }}
      onBlur={(event) => {
        Object.assign(seen.current, {
          hasFocus: false,
          leftAt: performance.now(),
          caret: event.currentTarget.selectionStart,
        })
        onBlur?.(event)
      }}
      onSelect={(event) => {
        seen.current.caret = event.currentTarget.selectionStart
        onSelect?.(event)
      }}
    />
  )
}
