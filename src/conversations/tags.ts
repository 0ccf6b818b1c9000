export const CHAT_TAGS = [
  { tag: 'Відправити товар', color: '#3b82f6' },
  { tag: 'Передзвонити', color: '#f59e0b' },
  { tag: 'Чекаю оплату', color: '#f97316' },
  { tag: 'Повернення / обмін', color: '#ef4444' },
  { tag: 'Важливо', color: '#a855f7' },
  { tag: 'Готово', color: '#22c55e' },
] as const
export const LONGEST_CHAT_TAG = 32

export const chatTagColor = (tag: string): string => CHAT_TAGS.find((preset) => preset.tag === tag)?.color ?? '#8b8b98'

/** The presets, then the seller's own tags. */
export const offeredTags = (popular: readonly string[]) => [
  ...new Set([...CHAT_TAGS.map(({ tag }) => tag), ...popular]),
]
