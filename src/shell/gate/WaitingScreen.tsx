import { type MouseEvent, useLayoutEffect, useRef } from 'react'
import { storedTheme, themeClass } from '@/core/theme'
import { BootSpinner } from '@/ui_kit/BootSpinner'
import './WaitingScreen.css'

function reload(event: MouseEvent) {
  event.preventDefault()
  location.reload()
}

/** The start page shows this same screen before any bundle is here: since when? */
let shownSince =
  typeof document === 'undefined'
    ? undefined
    : document.querySelector('.prerender-waiting .apple-spin')?.getAnimations()[0]?.startTime

/** What is on the page while it is not yet known who is there. It says so when that lasts. */
export default function WaitingScreen() {
  const screen = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    // The ring turns on where the start page's one was, else it would jerk.
    if (shownSince)
      for (const movement of screen.current?.getAnimations({ subtree: true }) ?? []) movement.startTime = shownSince
    shownSince = null
  }, [])
  return (
    <div ref={screen} className={`${themeClass(storedTheme('dark'))} waiting`}>
      <BootSpinner label="Kordyx…" />
      <p className="waiting-slow">
        Триває довше, ніж зазвичай: сервер ще не відповів. Чекаємо далі.
        <a href="/" onClick={reload}>
          Оновити сторінку
        </a>
      </p>
    </div>
  )
}
