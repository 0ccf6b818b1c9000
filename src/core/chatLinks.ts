/** A chat with a phone number in an outside messenger; the number in the form "+380…". */
export const telegramChat = (phone: string) => `https://t.me/${phone}`
export const viberChat = (phone: string) => `viber://chat?number=${encodeURIComponent(phone)}`
