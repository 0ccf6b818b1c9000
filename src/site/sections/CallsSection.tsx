/*
 * Shows what an incoming call looks like, beside the points about telephony. The call card is a
 * fixed sample with no handlers, and only the list of points comes from the landing content.
 */
import { Phone } from 'lucide-react'
import { CALL_POINTS } from '../content/landing'
import { CheckList, SectionHead } from '../frame/primitives'

export function CallsSection() {
  // The lead is an element rather than a string because one word in it has its own class.
  const lead = (
    <>
      Viber-телефонія <b className="kx-echat-word">E-chat</b>: покупець бачить у Viber ваш номер із назвою й логотипом,
      а ви приймаєте дзвінки й телефонуєте з вкладки Kordyx. Binotel і Stream Telecom теж працюють.
    </>
  )
  // The sample's figures must agree with each other: two orders of 849 ₴ and 2 180 ₴ make the 3
  // 029 ₴ above them. Its buttons are spans in a hidden row, so neither the keyboard nor a screen
  // reader meets controls that do nothing.
  return (
    <section id="calls" className="site-section kx-payfop" data-picture-first>
      <div className="site-card sample kx-callcard site-lit" data-roomy>
        <span className="sample-ringing site-text">Вхідний дзвінок · Viber</span>
        <div>
          <b className="sample-name">Андрій Мельник</b>
          <p className="site-text">+380 67 ••• •• 18 · 2 замовлення · 3 029 ₴</p>
        </div>
        <div className="sample-lines">
          <p className="site-row">
            №1052 · 4 листопада <b>849 ₴</b>
          </p>
          <p className="site-row">
            №0987 · 12 вересня <b>2 180 ₴</b>
          </p>
        </div>
        <div className="site-row" aria-hidden>
          <span className="sample-button" data-main>
            <Phone size={16} />
            Відповісти
          </span>
          <span className="sample-button">Відхилити</span>
        </div>
      </div>
      <div className="site-stack">
        <SectionHead
          compact
          align="left"
          label="Дзвінки"
          title="Дзвінки з Viber — прямо в Kordyx, без окремих програм"
          lead={lead}
        />
        <CheckList items={CALL_POINTS} />
        <p className="site-dim">Кожна розмова — у журналі «Дзвінки» з тривалістю й записом.</p>
      </div>
    </section>
  )
}
