import { KEY_PREFIXES } from '@/core/outside'

/** Keys whose beginning tells whose they are. */
const OWNERS = [
  { prefix: KEY_PREFIXES.rozetka, whose: 'Розетки' },
  { prefix: KEY_PREFIXES.epicentr, whose: 'Епіцентру' },
  { prefix: KEY_PREFIXES.wooKey, whose: 'WooCommerce (Consumer Key)' },
  { prefix: KEY_PREFIXES.wooSecret, whose: 'WooCommerce (Consumer Secret)' },
] as const
type OwnPrefix = (typeof OWNERS)[number]['prefix']

/** What to say when a key of another service was pasted; nothing when it may be the right one. */
export function foreignKeyText(text: string, own?: OwnPrefix): string | null {
  const key = text.trim()
  const owner = OWNERS.find(({ prefix }) => key.startsWith(prefix))
  return owner && owner.prefix !== own ? `Схоже, це ключ ${owner.whose} — сюди потрібен інший` : null
}
