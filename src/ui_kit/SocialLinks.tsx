/*
 * Keeps one list of the service's pages and renders it as a group of icon links that open in a new
 * tab. In each entry `label` is the accessible name and the React key, while `name` goes into the
 * sentence of the tooltip. `TelegramChannelCard` takes an entry of the same list by its position,
 * so the order matters beyond this row.
 */
import { Send } from 'lucide-react'
import type { ReactNode } from 'react'
import { INSTAGRAM_PAGE, TELEGRAM_CHANNEL, THREADS_PAGE } from '@/core/ownPages'
import './SocialLinks.css'

/**
 * Strokes take `currentColor`, so the drawn icons follow the text colour of the link, and 14
 * pixels match the size given to `Send`.
 */
const Drawing = ({ children }: { children: ReactNode }) => (
  <svg
    width="14"
    height="14"
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    strokeWidth="2"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    {children}
  </svg>
)

/** The service's own pages; the first is its Telegram channel. */
export const SOCIAL_LINKS = [
  { label: 'Telegram-канал', name: 'Telegram', href: TELEGRAM_CHANNEL, icon: <Send size={14} /> },
  {
    label: 'Instagram',
    name: 'Instagram',
    href: INSTAGRAM_PAGE,
    icon: (
      <Drawing>
        <rect x="3" y="3" width="18" height="18" rx="5" />
        <circle cx="12" cy="12" r="4" />
        <path d="M17.2 6.8h.01" />
      </Drawing>
    ),
  },
  {
    label: 'Threads',
    name: 'Threads',
    href: THREADS_PAGE,
    icon: (
      <Drawing>
        <path d="M18.6 8.3C17.8 5 15.5 3 12 3 7 3 4.6 6.7 4.6 12S7 21 12 21c3.9 0 7-2.1 7-5.1 0-3.3-3.1-4.7-6.9-4.7-2.6 0-4.3 1.2-4.300 3 0 1.6 1.4 2.7 3.3 2.7 2.7 0 4-1.9 4-5.1 0-2.6-1.2-4-3.2-4-1.5 0-2.6.6-3.2 1.7" />
      </Drawing>
    ),
  },
] as const

export function SocialLinks({ vertical = false, label }: { vertical?: boolean; label?: string }) {
  // When `vertical` is false the attribute is left out: React would otherwise write "false", and a
  // selector for its mere presence would still match.
  return (
    <div className="kx-social" data-vertical={vertical || undefined}>
      {label && <span>{label}</span>}
      {SOCIAL_LINKS.map((link) => (
        <a
          key={link.label}
          href={link.href}
          target="_blank"
          rel="noopener noreferrer"
          aria-label={link.label}
          title={`Kordyx у ${link.name} — новини й оновлення`}
        >
          {link.icon}
        </a>
      ))}
    </div>
  )
}
