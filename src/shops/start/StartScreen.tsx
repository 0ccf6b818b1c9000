import { type ComponentProps, useEffect, useRef } from 'react'
import './start.css'

/** What a new seller sees in place of a page. The keyboard goes on in it, not at the top of the menu. */
export function StartScreen({ className, ...attributes }: ComponentProps<'main'>) {
  const screen = useRef<HTMLElement>(null)
  useEffect(() => {
    if (document.activeElement === document.body) screen.current?.focus({ preventScroll: true })
  }, [])
  return <main {...attributes} ref={screen} tabIndex={-1} className={`start-screen ${className}`} />
}
