import { Landmark } from 'lucide-react'
import type { ComponentProps } from 'react'
import { BrandLogoPair } from '@/ui_kit/BrandLogo'

const LATER: (ComponentProps<typeof BrandLogoPair> & { label: string })[] = [
  { brand: 'telegram', label: 'Telegram-бот' },
  { brands: ['turbosms', 'sms-fly'], label: 'SMS-розсилки' },
  { brands: ['checkbox', 'vchasno-kasa'], label: 'Фіскальні чеки · Checkbox / Вчасно.Каса' },
  { icon: Landmark, label: 'Реквізити для рахунків' },
  { brand: 'monobank', label: 'Monobank · надходження' },
  { brand: 'monobank', label: 'Прийом платежів · Monobank Acquiring' },
  { brand: 'olx', label: 'OLX' },
  { brand: 'instagram', label: 'Instagram' },
]

/** What a new shop has to wait for. */
export function AfterSaving() {
  return (
    <section className="shop-later">
      <h3>Стане доступним одразу після збереження ФОПа:</h3>
      <ul>
        {LATER.map(({ label, ...logo }) => (
          <li key={label}>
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
