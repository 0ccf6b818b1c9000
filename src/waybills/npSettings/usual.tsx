import { decimalComma } from '@/core/format'
import { defaultParcelDims } from '@/core/vocab/delivery'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { SegField } from '@/ui_kit/SegField'
import { ParcelSizePicker } from '../form/ParcelSizePicker'
import type { SenderPartProps } from './steps'

const CUTOFFS = ['12:00', '14:00', '16:00', '18:00'].map((time) => [time, time] as const)
export function Cutoff({ settings: { send_cutoff }, save }: SenderPartProps) {
  return (
    <section className="nps-box" aria-label="До котрої відвозите посилки">
      <h3>До котрої відвозите посилки</h3>
      <GlassSeg
        size="sm"
        ariaLabel="До котрої відвозите посилки"
        options={[['', 'Без обмеження'], ...CUTOFFS]}
        value={send_cutoff ?? ''}
        onChange={(time) => save({ send_cutoff: time || null })}
      />
      <p className="kx-hint">
        {send_cutoff
          ? `ТТН, створені після ${send_cutoff}, отримають дату відправлення на завтра — покупець бачить справжній день відправки.`
          : 'Якщо оберете час, ТТН після нього створюватимуться з датою відправлення на завтра.'}
      </p>
    </section>
  )
}

const WEIGHTS = ['0.1', '0.3', '0.5', '1', '2'].map((kg) => [kg, decimalComma(kg)] as const)
export function UsualParcelBox({ settings, save }: SenderPartProps) {
  const weight = settings.default_weight ? String(settings.default_weight) : ''
  return (
    <section className="nps-box" aria-label="Посилка за замовчуванням">
      <h3>Посилка за замовчуванням</h3>
      <SegField
        label="Фактична вага, кг"
        options={[['', 'Стандарт'], ...WEIGHTS]}
        value={weight}
        onChange={(kg) => save({ default_weight: kg || null })}
      />
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Об'ємна вага, кг</span>
        <ParcelSizePicker
          dims={defaultParcelDims(settings)}
          onChange={([default_length, default_width, default_height]) =>
            save({ default_length, default_width, default_height })
          }
        />
      </div>
      <p className="kx-hint">
        {weight
          ? `Усі ТТН виписуються з вагою ${decimalComma(weight)} кг і цими габаритами; у вікні ТТН можна змінити для окремого замовлення.`
          : 'Без вибору: 0,5 кг для ТТН з Kordyx і 1 кг для ТТН Розетки. Габарити застосовуються до всіх ТТН.'}
      </p>
    </section>
  )
}
