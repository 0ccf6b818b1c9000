/*
 * Introduces the assistant on the landing page: a card with its skills, then one card for each
 * role it takes over, then a sign-up button. The skills and roles come from the landing content.
 * The section keeps no state and leaves signing up to its caller through `onSignup`.
 */
import { ArrowRight } from 'lucide-react'
import { ASSISTANT_ROLES, ASSISTANT_SKILLS } from '../content/landing'
import { CheckList, Mascot, SectionHead, SignupButton } from '../frame/primitives'
import { RoleStrip } from '../strips/RoleStrip'

/**
 * `RoleStrip` gets only the place of a role in `ASSISTANT_ROLES`, not its name, so reordering or
 * inserting roles changes which index each one passes. The role's name is the key and must not
 * repeat.
 */
export function AssistantSection({ onSignup }: { onSignup: () => void }) {
  return (
    <section id="blymash" className="site-section">
      <SectionHead
        compact
        label="Блимаш — ваш ШІ-помічник"
        title="Один працівник замість цілої команди"
        lead="Щоб вести магазин на Prom і Rozetka, зазвичай наймають кількох людей. У Kordyx цю роботу робить Блимаш, а ви перевіряєте й натискаєте."
      />
      <div className="site-card kx-blm-grid" data-roomy>
        <Mascot frame="point" size={170} alt="Блимаш — ШІ-помічник Kordyx" />
        <div>
          <h3>Блимаш веде вас за руку — від підключення до першої накладної</h3>
          <CheckList items={ASSISTANT_SKILLS} columns={2} small />
        </div>
      </div>
      <div className="site-grid">
        {ASSISTANT_ROLES.map(({ role, does }, index) => (
          <article key={role} className="site-card kx-strip-card">
            <RoleStrip index={index} />
            <h3 className="role-change">
              <s>{role}</s>
              <ArrowRight size={14} />
              <span>
                <Mascot frame="happy" size={17} />
                Блимаш
              </span>
            </h3>
            <p className="site-text">{does}</p>
          </article>
        ))}
      </div>
      <div className="site-center">
        <SignupButton onSignup={onSignup}>Узяти Блимаша в команду</SignupButton>
      </div>
    </section>
  )
}
