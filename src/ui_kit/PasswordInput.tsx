import { type ComponentPropsWithRef, type FocusEvent, type SyntheticEvent, useLayoutEffect, useRef } from 'react'

interface Props extends Omit<ComponentPropsWithRef<'input'>, 'type' | 'ref'> {
  visible: boolean
}

/** How long ago the field may have lost the focus and still count as the one being typed into. */
const RECENT = 1500

/** A password that can be shown. Showing it leaves the person typing where they were. */
export function PasswordInput({ visible, onFocus, onBlur, onSelect, style, ...input }: Props) {
  const field = useRef<HTMLInputElement>(null)
  const typing = useRef<{ isFocused: boolean; leftAt: number; caret: number | null }>({
    isFocused: false,
    leftAt: Number.NEGATIVE_INFINITY,
    caret: null,
  })
  const shown = useRef(visible)

  useLayoutEffect(() => {
    if (shown.current === visible) return
    shown.current = visible
    const { isFocused, leftAt, caret } = typing.current
    const one = field.current
    if (!one || (!isFocused && performance.now() - leftAt >= RECENT)) return
    one.focus({ preventScroll: true })
    const place = caret ?? one.value.length
    try {
      one.setSelectionRange(place, place)
    } catch {}
  }, [visible])

  return (
    <input
      // Some browsers and password managers hold on to the type that a field was born with.
      key={visible ? 'shown' : 'hidden'}
      ref={field}
      type={visible ? 'text' : 'password'}
      autoCapitalize="off"
      autoCorrect="off"
      spellCheck={false}
      {...input}
      style={visible ? ({ ...style, WebkitTextSecurity: 'none' } as typeof style) : style}
      onFocus={(event: FocusEvent<HTMLInputElement>) => {
        typing.current.isFocused = true
        onFocus?.(event)
      }}
      onBlur={(event: FocusEvent<HTMLInputElement>) => {
        typing.current = {
          isFocused: false,
          leftAt: performance.now(),
          caret: event.currentTarget.selectionStart,
        }
        onBlur?.(event)
      }}
      onSelect={(event: SyntheticEvent<HTMLInputElement>) => {
        typing.current.caret = event.currentTarget.selectionStart
        onSelect?.(event)
      }}
    />
  )
}
