import { type ReactNode, useId } from 'react'
import type { Otherwise } from '@/core/api/failures'
import { ECHAT_SIGNUP_URL } from '@/core/outside'
import { safeHref } from '@/core/safeLink'
import { formatUtcDateTime } from '@/core/time'
import { ActionButton, type CardWrite, DisconnectButton } from '@/shops/cardWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import './cards.css'

export const COPIED_MS = 1_500

export const EchatBadge = () => (
  <span className="echat-badge">
    <img src="/brands/echat/mark.png" alt="E-chat" width={16} height={16} />
    Працює на E-chat
  </span>
)
export const EchatBanner = ({ children }: { children: ReactNode }) => (
  <p className="echat-banner">
    <img src="/brands/echat/logo-full.png" alt="E-chat" width={78} height={24} />
    {children}
  </p>
)
/** The first step of each of E-chat's instructions; its children follow the link. */
export const EchatSignUp = ({ url, children }: { url?: string; children: ReactNode }) => (
  <p>
    1. Зареєструйтесь у{' '}
    <a href={safeHref(url) ?? ECHAT_SIGNUP_URL} target="_blank" rel="noreferrer">
      E-chat
    </a>
    {children}
  </p>
)

export const Steps = ({ title = 'Як підключити:', children }: { title?: string; children: ReactNode }) => (
  <div className="shop-note">
    <b>{title}</b>
    {children}
  </div>
)

export const ConnectedState = ({ title, children }: { title: string; children?: ReactNode }) => (
  <div className="contact-state">
    <b>{title}</b>
    {children}
  </div>
)

/** The line of a folded card whose state has to be read first. `who` is there while it is connected. */
export function summaryOf(read: { data?: unknown; error?: unknown }, who: string | false, lastEvent?: string | null) {
  if (!read.data) return read.error ? 'Не вдалося завантажити стан' : 'Завантаження…'
  if (!who) return 'Не підключено'
  return lastEvent ? `${who} · остання подія ${formatUtcDateTime(lastEvent)}` : who
}

type NumberOption = readonly [number: string, label: string]
/** The chosen number stays a choice where the provider's list lacks it, or isn't there. */
export function numberOptions(none: string, listed: readonly NumberOption[], chosen: string): NumberOption[] {
  const isListed = !chosen || listed.some(([number]) => number === chosen)
  return [['', none], ...(isListed ? [] : [[chosen, chosen] as const]), ...listed]
}

interface SwitchProps {
  title: string
  on: boolean
  onChange: (on: boolean) => void
  children: ReactNode
}
export function SwitchRow({ title, on, onChange, children }: SwitchProps) {
  const id = useId()
  return (
    <div className="shop-vat">
      <span>
        <label htmlFor={id}>
          <b>{title}</b>
        </label>
        {children}
      </span>
      <LGToggle id={id} on={on} onChange={onChange} />
    </div>
  )
}

interface ConnectRowProps {
  write: CardWrite
  label: string
  busyLabel: string
  disabled?: boolean
  connect: () => Promise<unknown>
  /** Where the server refuses the connection without a word. */
  otherwise?: Otherwise
  /** While there is a connection. */
  disconnect: false | { question: string; label?: string; work: () => Promise<unknown> }
}
/** How every card ends: its two buttons, and why the last press failed. */
export const ConnectRow = ({ write, connect, otherwise, disconnect, ...button }: ConnectRowProps) => (
  <>
    <div className="shop-actions">
      <ActionButton
        {...button}
        write={write}
        action="connect"
        onPress={() => write.run('connect', connect, otherwise)}
      />
      {disconnect && (
        <DisconnectButton
          write={write}
          label={disconnect.label ?? 'Відʼєднати'}
          busyLabel={disconnect.label ?? 'Відʼєднати'}
          question={disconnect.question}
          disconnect={disconnect.work}
        />
      )}
    </div>
    <ErrorNote error={write.error} />
  </>
)
