/*
 * Renders the three steps from registration to the first orders, followed by the sign-up button
 * and a link to the support chat. The steps are constants here, while signing up itself is left to
 * the caller's `onSignup`.
 */
import { SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { NEW_TAB } from '../content/links'
import { SectionHead, SignupButton } from '../frame/primitives'
import { StartStrip } from '../strips/StartStrip'

/**
 * `body` is a string or JSX, since the second step needs links inside its text. Titles double as
 * React keys and must differ.
 */
const STEPS = [
  { title: 'Реєстрація', takes: 'Хвилина', body: 'Вкажіть імʼя, телефон і пошту — акаунт готовий.' },
  {
    title: 'Підключіть Prom чи Розетку',
    takes: 'Кілька хвилин',
    body: (
      <>
        Створіть ключ у кабінеті майданчика й вставте в Kordyx: майстер покаже, де натиснути. Ключ можна відкликати
        будь-коли. <a href="/integrations/prom">Prom</a> · <a href="/integrations/rozetka">Розетка</a>
      </>
    ),
  },
  {
    title: 'Замовлення й товари вже тут',
    takes: 'Хвилина-дві',
    body: 'Перші замовлення приходять за хвилину-дві, а товари й історія за рік завантажуються у фоні.',
  },
]

/**
 * The position in STEPS picks the illustration, counted from 0, and the visible number, counted
 * from 1. Moving a step therefore changes which picture stands beside it, unless StartStrip is
 * reordered too.
 */
export function StartStepsBlock({ onSignup }: { onSignup: () => void }) {
  return (
    <section id="start" className="site-section">
      <SectionHead title="Почати — 3 кроки, кілька хвилин" lead="Від реєстрації до перших замовлень у Kordyx" />
      <ol className="site-grid">
        {STEPS.map(({ title, takes, body }, index) => (
          <li key={title} className="site-card kx-strip-card">
            <StartStrip index={index} />
            <div className="start-step">
              <b>{index + 1}</b>
              <h3>{title}</h3>
              <span className="site-dim">{takes}</span>
            </div>
            <p className="site-text">{body}</p>
          </li>
        ))}
      </ol>
      <div className="site-center">
        <SignupButton onSignup={onSignup}>Зробити перший крок</SignupButton>
        <a href={SUPPORT_BOT_CHAT} {...NEW_TAB}>
          Не виходить — підключимо разом →
        </a>
      </div>
    </section>
  )
}
