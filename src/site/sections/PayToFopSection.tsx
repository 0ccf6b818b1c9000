/*
 * Renders the section about payment straight to the seller's account. One column holds the pitch,
 * a checklist from the landing content and a link to the IBAN page; the other shows a sample of a
 * paid bill. The sample is fixed markup, so nothing in it reacts or loads data.
 */
import { Check, QrCode } from 'lucide-react'
import { PAY_FOP_STEPS } from '../content/landing'
import { CheckList, SectionHead } from '../frame/primitives'

/**
 * Plain names for the foot of the sample bill. Each is also its own React key, so a name may not
 * repeat.
 */
const BANKS = ['monobank', 'Приват24', 'ПУМБ', 'А-Банк', 'Sense']

/**
 * The sample's pay button is a span hidden from assistive technology, because it does nothing; the
 * real action is the link to /iban. Order 1052 is also the one on the finished-order card of the
 * order path, so the two examples tell one story only while the numbers agree.
 */
export function PayToFopSection() {
  return (
    <section id="pay-fop" className="site-section kx-payfop">
      <div className="site-stack">
        <SectionHead
          compact
          align="left"
          label="Оплата на ваш ФОП"
          title="Покупець платить прямо на ваш рахунок — без еквайрингу й комісії"
          lead="Реквізити вводите один раз, далі рахунок покупцю — це один натиск. Kordyx може й сам попросити передоплату замість накладеного платежу, тож відмов на пошті стає менше."
        />
        <CheckList items={PAY_FOP_STEPS} />
        <div className="pay-link">
          <a className="site-button kx-iban-big" href="/iban">
            <QrCode size={16} />
            Створити посилання на оплату
          </a>
          <span className="site-dim">Безкоштовно, без реєстрації</span>
        </div>
      </div>
      <div className="site-card sample site-lit" data-roomy>
        <div className="site-row">
          <span className="site-text">Оплата замовлення №1052</span>
          <span className="site-mark">
            <Check size={13} />
            Оплачено
          </span>
        </div>
        <b className="sample-sum">1 249,00 ₴</b>
        <div className="sample-lines">
          <p>
            Отримувач: <b>ФОП Коваль Олена</b>
          </p>
          <p>
            Призначення: <b>Оплата замовлення №1052</b>
          </p>
        </div>
        <span className="sample-button" data-main aria-hidden>
          Оплатити у своєму банку
        </span>
        <ul className="sample-banks">
          {BANKS.map((bank) => (
            <li key={bank}>{bank}</li>
          ))}
        </ul>
      </div>
    </section>
  )
}
