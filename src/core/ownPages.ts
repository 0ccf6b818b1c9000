/** The service’s own pages elsewhere; a deployment may name others when it builds the client. */
const { VITE_TELEGRAM_CHANNEL, VITE_INSTAGRAM_PAGE, VITE_THREADS_PAGE } = import.meta.env

export const TELEGRAM_CHANNEL: string = VITE_TELEGRAM_CHANNEL || 'https://t.me/kordyx'
export const INSTAGRAM_PAGE: string = VITE_INSTAGRAM_PAGE || 'https://www.instagram.com/kordyx'
export const THREADS_PAGE: string = VITE_THREADS_PAGE || 'https://www.threads.net/@kordyx'
