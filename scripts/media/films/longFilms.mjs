/**
 * Describes the films as plain data: where each is saved and what it is made of. In `pieces` a
 * string names a clip, while an object built here is a title card with its own length and the
 * fields that `cardPainter` reads. The mood has to match a picture in public/blymash, and changing
 * a piece changes the film's length.
 */
const card = (seconds, mood, heading, ...lines) => ({ seconds, mood, heading, lines })

export const PRESENTATION = {
  file: 'public/promo/kordyx-presentation.mp4',
  clips: ['orders', 'chats', 'stock', 'overview'],
}

/** The assistant's film lasts 45 seconds, the landing's 100; a clip takes 12. */
export const LONG_FILMS = [
  {
    file: 'public/promo/blymash-film-v2.mp4',
    needsPoster: true,
    pieces: [
      card(5, 'happy', 'Привіт, я Блимаш!', 'Покажу, як Kordyx', 'забирає у вас рутину'),
      'orders',
      'chats',
      'automations',
      card(4, 'hold', 'Тепер ваша черга', 'Підключіть магазин —', 'я підкажу кожен крок'),
    ],
  },
  {
    file: 'public/promo/blymash-hero-v5.mp4',
    pieces: [
      card(5, 'think', 'Забагато вкладок?', 'Prom, Розетка, Нова Пошта,', 'каса, банк і месенджери…'),
      card(5, 'happy', 'Привіт, я Блимаш!', 'У Kordyx усе це в одному вікні.', 'Ось як минає день продавця'),
      'orders',
      'chats',
      'stock',
      'invoices',
      'parcel-dark',
      'receipt-dark',
      'overview',
      card(6, 'hold', 'Спробуйте Kordyx', 'Підключіть магазин —', 'я підкажу кожен крок'),
    ],
  },
]
