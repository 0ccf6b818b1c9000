/** A chat with a phone number in an outside messenger; the number in the form "+380…". */
export const telegramChat = (phone: string) => `https://t.me/${phone}`
export const viberChat = (phone: string) => `viber://chat?number=${encodeURIComponent(phone)}`

/** Opens the messenger with a text or a link, and lets the user choose to whom it goes. */
export const telegramShare = (url: string, text: string) =>
  `https://t.me/share/url?url=${encodeURIComponent(url)}&text=${encodeURIComponent(text)}`
export const viberForward = (text: string) => `viber://forward?text=${encodeURIComponent(text)}`
