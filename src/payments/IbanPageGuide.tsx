import type { ReactNode } from 'react'
import { IBAN_FAQ, IBAN_PAGE_SECTIONS } from './ibanPage'
import { PublicFrame } from './public/PublicFrame'
import './IbanPageGuide.css'

/** The page of payment links around its tool; the build writes it into the start page too, for those who run no scripts. */
export const IbanPageFrame = ({ children }: { children: ReactNode }) => (
  <PublicFrame>
    <header className="iban-head">
      <a className="iban-brand" href="/">
        <img src="/kordyx-logo.png" alt="" width={26} height={26} />
        Kordyx
      </a>
      <h1>
        Посилання на оплату за <span>IBAN</span>
      </h1>
      <p>Без реєстрації і комісії. Платник обирає свій банк — реквізити підставляються самі.</p>
    </header>
    {children}
    <IbanPageGuide />
  </PublicFrame>
)

const IbanPageGuide = () => (
  <article className="iban-guide">
    {IBAN_PAGE_SECTIONS.map(({ heading, steps, text }) => (
      <section key={heading}>
        <h2>{heading}</h2>
        {steps ? (
          <ol>
            {steps.map((step) => (
              <li key={step}>{step}</li>
            ))}
          </ol>
        ) : (
          <p>{text}</p>
        )}
      </section>
    ))}
    <section>
      <h2>Часті питання</h2>
      {IBAN_FAQ.map(({ question, answer }) => (
        <details key={question}>
          <summary>{question}</summary>
          <p>{answer}</p>
        </details>
      ))}
    </section>
  </article>
)
