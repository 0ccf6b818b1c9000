/*
 * Loads the referral record and shows the terms, the figures and the editable rows from that one
 * read. `Loaded` calls its child function with the record, so the parts below take it as given and
 * do no loading of their own.
 */
import { formatUah } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import type { ReferralRecord } from '../records'
import { ReferralRows } from './ReferralRows'
import { useReferral } from './referralData'
import './referral.css'

export default function ReferralSection() {
  return (
    <Loaded read={useReferral()}>
      {(referral) => (
        <div className="settings-stack">
          <Terms />
          <Figures {...referral} />
          <ReferralRows referral={referral} />
        </div>
      )}
    </Loaded>
  )
}

/**
 * Plain text that reads nothing from the record. The percentages, the 365 days, the 7-day hold and
 * the minimum sum are written out, so they must be changed by hand when the rules change.
 */
const Terms = () => (
  <section className="settings-stack settings-box referral-terms">
    <h3>Скільки і як ти отримуєш</h3>
    <p className="settings-quiet">
      Даєш людині своє посилання або промокод. Вона реєструється й оплачує підписку — ти автоматично отримуєш відсоток з
      кожного її платежу, поки вона клієнт Kordyx:
    </p>
    <p>
      • <b>Перший рік</b> (365 днів від реєстрації) — <strong>20%</strong> з кожного платежу
      <br />• <b>Другий рік і далі</b> — <strong>10%</strong>, поки він платить
    </p>
    <p className="settings-quiet">
      Гроші потрапляють у баланс одразу, а до виплати доступні через 7 днів (холд — на випадок повернення оплати).
      Виплата на картку від 500 ₴ або залік у власну підписку.
    </p>
  </section>
)

/**
 * The default covers `undefined` only, giving a formatted zero; null would pass straight through
 * to `formatUah`.
 */
const hryvnias = (sum = 0) => formatUah(sum)

/**
 * Labels double as React keys, so they must stay different from each other. A figure without a
 * `tone` gets no `data-tone` attribute at all, because React drops undefined ones.
 */
function Figures({ stats, balance }: ReferralRecord) {
  const figures = [
    { label: 'Зареєстровано', value: stats.referred },
    { label: 'Платять', value: stats.paying },
    { label: 'Зароблено', value: hryvnias(stats.earned) },
    { label: 'Доступно', value: hryvnias(balance.available), tone: 'positive' },
    { label: 'У холді (7 днів)', value: hryvnias(balance.pending) },
  ]
  return (
    <dl className="referral-figures">
      {figures.map(({ label, value, tone }) => (
        <div key={label} className="settings-box" data-tone={tone}>
          <dt className="settings-quiet">{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
