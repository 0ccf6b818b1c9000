/*
 * Renders a gallery section of brand logos, integration cards and a barcode dialog, with no data
 * fetched by this component itself. Two pieces of state drive it: one folds and unfolds the first
 * card, the other holds the label to print and so decides whether the dialog exists. The buttons
 * only set state, and the next render shows or removes the card body or the dialog.
 */
import { Plug } from 'lucide-react'
import { useState } from 'react'
import BarcodePrintDialog from '@/stock/BarcodePrintDialog'
import { BRAND_LOGOS, BrandLogo, BrandLogoPair } from '../BrandLogo'
import { Button } from '../Button'
import { ConnectedBadge } from '../ConnectedBadge'
import { IntegrationCard } from '../IntegrationCard'
import { Section, Show } from './Show'

/**
 * Serves as the dialog's sample and, through `typeof`, as the type of the state that holds it. The
 * second button spreads it and replaces `sku` alone, so the long article number comes with the
 * same name.
 */
const LABEL = { sku: 'KX-10482', name: 'Рюкзак міський водонепроникний з USB-портом, чорний' }

export default function Brands() {
  // Belongs to the first card alone: `onExpand` sets it, and the button inside the card clears it.
  // The key typed there is not read, as the input is uncontrolled.
  const [isOpen, setOpen] = useState(false)
  // Undefined means that no dialog is mounted. Closing sets it back to undefined, so the next
  // click mounts the dialog anew.
  const [printed, setPrinted] = useState<typeof LABEL>()
  // The logo's corner radius grows with its size: 44 gives 11.44, rounded to 11, while 24 gives 6
  // and 16 gives 4.
  return (
    <Section title="Підключення та друк">
      {[44, 24, 16].map((size) => (
        <Show key={size} name={`BrandLogo ${size}`}>
          {Object.keys(BRAND_LOGOS).map((brand) => (
            <BrandLogo key={brand} brand={brand} size={size} radius={Math.round(size * 0.26)} />
          ))}
        </Show>
      ))}
      <Show name="BrandLogoPair">
        <BrandLogoPair brands={['viber', 'echat']} />
        <BrandLogoPair brands={['checkbox']} />
        <BrandLogoPair icon={Plug} />
        <BrandLogoPair brand="unknown" />
      </Show>
      <div style={{ display: 'grid', gap: 12, gridTemplateColumns: 'repeat(auto-fit, minmax(min(320px, 100%), 1fr))' }}>
        <IntegrationCard
          brand="nova-poshta"
          title="Нова Пошта"
          subtitle="Ключ API з особистого кабінету: Налаштування → Безпека."
          status={<ConnectedBadge />}
          collapsed={!isOpen}
          onExpand={() => setOpen(true)}
          summaryLine="Ключ збережено"
        >
          <input className="lg-input" placeholder="Новий ключ" aria-label="Новий ключ" />
          <Button size="lg" kind="primary" onClick={() => setOpen(false)}>
            Зберегти
          </Button>
        </IntegrationCard>
        <IntegrationCard
          brands={['viber', 'echat']}
          title="Viber через E-chat"
          collapsed
          onExpand={() => {}}
          expandLabel="Підключити"
          summaryLine="Не налаштовано"
        />
        <IntegrationCard icon={Plug} title="API для власного сайту" collapsed summaryLine="Без кнопки" />
      </div>
      <Show name="BarcodePrintDialog">
        <Button size="lg" onClick={() => setPrinted(LABEL)}>
          Друк штрих-коду
        </Button>
        <Button size="lg" onClick={() => setPrinted({ ...LABEL, sku: 'NABIR-VECHIR-2026-XXL' })}>
          Довгий артикул
        </Button>
      </Show>
      {printed && <BarcodePrintDialog detail={printed} onClose={() => setPrinted(undefined)} />}
    </Section>
  )
}
