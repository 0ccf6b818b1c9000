/** Conversation channels; the colour is used with varying opacity: `rgba(${rgb}, 0.12)`. */
export const CHAT_CHANNELS = {
  prom: { label: 'Prom', rgb: '99,102,241' },
  rozetka: { label: 'Розетка', rgb: '44,154,74' },
  instagram: { label: 'Instagram', rgb: '221,42,123' },
  telegram: { label: 'Telegram', rgb: '42,171,238' },
  olx: { label: 'OLX', rgb: '20,160,80' },
  viber: { label: 'Viber', rgb: '115,96,242' },
  whatsapp: { label: 'WhatsApp', rgb: '37,211,102' },
  tiktok: { label: 'TikTok', rgb: '254,44,85' },
} as const

/**
 * An unknown key gets Prom's label and colour, so the result is never undefined. The own-key check
 * matters for a word like "constructor", which a plain lookup would find on the object's
 * prototype.
 */
export const chatChannelStyle = (key: string) =>
  Object.hasOwn(CHAT_CHANNELS, key) ? CHAT_CHANNELS[key as keyof typeof CHAT_CHANNELS] : CHAT_CHANNELS.prom
