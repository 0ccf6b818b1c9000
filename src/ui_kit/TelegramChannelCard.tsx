/*
 * Shows a card with a link to the channel until a flag in storage says that it was answered. The
 * link and the cross both run `hide`, which writes the flag for later mounts and sets the state
 * that removes the card at once.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { ButtonLink } from './Button'
import { SOCIAL_LINKS } from './SocialLinks'
import './TelegramChannelCard.css'

/** Invites to the service's channel until the user has answered, either way. */
export function TelegramChannelCard() {
  // Storage is read once per mount, in the initializer, not at every render.
  const [isOff, setOff] = useState(() => readText('kx_tg_channel_card_off') === '1')
  const hide = () => {
    writeText('kx_tg_channel_card_off', '1')
    setOff(true)
  }
  if (isOff) return null
  // Taken by position: the words below speak of Telegram, so that entry must stay first.
  const [{ href, icon }] = SOCIAL_LINKS
  return (
    <aside className="kx-card kx-tg-card">
      <span className="kx-tg-tile">{icon}</span>
      <p>
        <b>Канал для клієнтів Kordyx у Telegram</b>
        <br />
        Що змінилось на Prom і Розетці в гривнях, що ми зробили за тиждень і що робити, якщо щось зламалось.
      </p>
      <ButtonLink size="lg" href={href} target="_blank" rel="noopener noreferrer" onClick={hide}>
        Підписатися
      </ButtonLink>
      <button type="button" className="lg-close" title="Сховати" aria-label="Сховати" onClick={hide}>
        <X size={14} />
      </button>
    </aside>
  )
}
