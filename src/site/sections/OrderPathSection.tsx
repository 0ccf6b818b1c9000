/*
 * Renders the landing page's walk through one order as a numbered list of cards. The entries of
 * ORDER_PATH_STEPS supply the texts, the module to link to and the choice of picture. That picture
 * is a tour video where the step names one, and otherwise a small drawn card with a checklist.
 */
import { Check } from 'lucide-react'
import { moduleHref, ORDER_PATH_STEPS, type OrderPathStep } from '../content/modules'
import { PillLink, SectionHead } from '../frame/primitives'
import { TourVideo } from '../frame/TourVideo'

/**
 * `waiting` is matched by its whole text, so it has to repeat one of `lines` exactly; that line
 * then gets the bare `<i>` marker and the others a check mark. Lines also serve as React keys, so
 * they must differ within a card.
 */
function StepCard({ caption, lines, waiting }: { caption: string; lines: string[]; waiting?: string }) {
  return (
    <div className="site-clip path-card">
      <span>{caption}</span>
      {lines.map((line) => (
        <p key={line} className="site-row">
          {line}
          {line === waiting ? <i /> : <Check size={12} />}
        </p>
      ))}
    </div>
  )
}
const OrderDoneCard = () => (
  <StepCard caption="Замовлення № 1052" lines={['«Виконано» + відгук', 'Чек через касу', 'Чек на Prom і Розетці']} />
)
const ParcelReminderCard = () => (
  <StepCard
    caption="Посилка · Нова Пошта"
    lines={['Прибула у відділення', '3 дні не забирають', 'Нагадування покупцю']}
    waiting="3 дні не забирають"
  />
)

/**
 * A video wins over a card. Whatever is not 'parcel' falls through to the finished order, so a new
 * kind of card needs its own branch here.
 */
function Illustration({ step: { video, title, card } }: { step: OrderPathStep }) {
  if (video) return <TourVideo name={video} label={title} isOneOfMany />
  return card === 'parcel' ? <ParcelReminderCard /> : <OrderDoneCard />
}

/**
 * Step numbers are padded to two digits, so 3 reads "Крок 03". An empty or absent `short` gives
 * way to `text`.
 */
export function OrderPathSection() {
  return (
    <section id="order-path" className="site-section">
      <SectionHead
        label="Як це працює"
        title="Шлях одного замовлення: від «прийшло» до «гроші на рахунку»"
        lead="Один раз увімкніть готові автоматизації, і Блимаш проведе кожне замовлення від першого сповіщення до закритого чека. Ви втручаєтесь лише там, де рішення за вами."
      />
      <ol className="kx-order-path">
        {ORDER_PATH_STEPS.map((step) => (
          <li key={step.n} className="site-card">
            <Illustration step={step} />
            <span className="site-eyebrow">Крок {String(step.n).padStart(2, '0')}</span>
            <h3>{step.title}</h3>
            <p className="site-text">{step.short || step.text}</p>
            <PillLink href={moduleHref(step.module)} />
          </li>
        ))}
      </ol>
    </section>
  )
}
