/*
 * Lists, for a shop not saved yet, some of the cards that open up after saving. The rows have
 * their own labels and logos and are matched with `SHOP_CARDS` by key.
 */
import { Landmark } from 'lucide-react'
import type { ComponentProps } from 'react'
import { BrandLogoPair } from '@/ui_kit/BrandLogo'
import { SHOP_CARDS } from '../cards'

/**
 * Besides `card` and `label`, a row holds only props of `BrandLogoPair`, which are spread onto it.
 */
const LATER: (ComponentProps<typeof BrandLogoPair> & { card: string; label: string })[] = [
  { card: 'telegram', brand: 'telegram', label: 'Telegram-бот' },
  { card: 'sms', brands: ['turbosms', 'sms-fly'], label: 'SMS-розсилки' },
  { card: 'fiscal', brands: ['checkbox', 'vchasno-kasa'], label: 'Фіскальні чеки · Checkbox / Вчасно.Каса' },
  { card: 'requisites', icon: Landmark, label: 'Реквізити для рахунків' },
  { card: 'mono', brand: 'monobank', label: 'Monobank · надходження' },
  { card: 'mono_acquire', brand: 'monobank', label: 'Прийом платежів · Monobank Acquiring' },
  { card: 'olx', brand: 'olx', label: 'OLX' },
  { card: 'instagram', brand: 'instagram', label: 'Instagram' },
]

/** What a new shop has to wait for. */
export function AfterSaving() {
  // A row whose card is missing from `SHOP_CARDS` is left out. `isShown` is not asked, since it
  // needs a shop and there is none yet.
  return (
    <section className="shop-later">
      <h3>Стане доступним одразу після збереження ФОПа:</h3>
      <ul>
        {LATER.filter(({ card }) => SHOP_CARDS.some(({ key }) => key === card)).map(({ card, label, ...logo }) => (
          <li key={card}>
            <BrandLogoPair size={32} {...logo} />
            {label}
          </li>
        ))}
      </ul>
      <p>
        Заповни маркетплейс/доставку вище → натисни «Зберегти» внизу → ці платформи стануть доступні для налаштування.
      </p>
    </section>
  )
}
