import type { ReactNode } from 'react'
import { getToken } from '@/core/api'
import { storedTheme } from '@/core/theme'
import './StandInPage.css'

const SIGN_IN = '/?auth=clerk'
const SIGN_UP = '/?auth=clerk&mode=register'

function Mark() {
  return (
    <svg width="22" height="22" viewBox="0 0 16 16" aria-hidden="true">
      <rect width="16" height="16" rx="4.4" fill="currentColor" />
      <path d="M4.6 3.6h2.1v8.8H4.6zM8 8l3.1-4.2h2L10 8l3.1 4.2h-2z" fill="var(--stand-bg)" />
    </svg>
  )
}

interface Props {
  title: string
  children: ReactNode
  /** The start page greets; every other one says that it is still to come. */
  isStart?: boolean
}
/** Stands where a public page is not built yet, and leads on to what is. Needs no other style sheet. */
export function StandInPage({ title, children, isStart = false }: Props) {
  return (
    <div className={`stand-in ${storedTheme('dark')}`}>
      <header>
        <a href="/" aria-label="Kordyx, на початок">
          <Mark />
          kordyx
        </a>
      </header>
      <main>
        {!isStart && <p className="stand-in-soon">Сторінка ще готується</p>}
        <h1>{title}</h1>
        <p>{children}</p>
        <nav>
          {getToken() ? (
            <a className="stand-in-main" href="/">
              Відкрити кабінет
            </a>
          ) : (
            <>
              <a className="stand-in-main" href={SIGN_UP}>
                Створити акаунт
              </a>
              <a href={SIGN_IN}>Увійти</a>
            </>
          )}
        </nav>
      </main>
    </div>
  )
}
