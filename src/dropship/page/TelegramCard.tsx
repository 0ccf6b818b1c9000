/*
 * Offers a link that connects Telegram to the dropper's page. Telegram opens elsewhere, so the
 * page is simply reread some seconds after the press to pick up the new state.
 */
import { safeHref } from '@/core/safeLink'
import { reloadDropPage } from './dropData'
import type { OnPage } from './pieces'

/** About as long as pressing «Старт» in Telegram takes. */
const CONNECTING_MS = 8_000

export function TelegramCard({ token, page: { tg_url, tg_connected } }: OnPage) {
  // A tg: address bypasses safeHref; any other goes through it, and without a usable result there
  // is no card.
  const address = tg_url?.startsWith('tg:') ? tg_url : safeHref(tg_url)
  if (!address) return null
  return (
    <section className="dp-card dp-line">
      <p>
        {tg_connected
          ? 'Telegram підключено — сповіщення про ТТН, отримання, відмови й виплати приходять туди.'
          : 'Сповіщення в Telegram: ТТН, посилку отримали, відмова, виплата.'}
      </p>
      <a
        className={tg_connected ? 'dp-btn' : 'dp-btn dp-btn-primary'}
        href={address}
        target="_blank"
        rel="noopener noreferrer"
        onClick={() => setTimeout(() => reloadDropPage(token), CONNECTING_MS)}
      >
        {tg_connected ? 'Підключити інший чат' : 'Підключити Telegram'}
      </a>
    </section>
  )
}
