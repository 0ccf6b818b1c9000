/*
 * A static guide to connecting the cash register service. The steps come from
 * `CASH_REGISTER_STEPS` and their text goes through `Prose`; a step flagged `isPictured` also gets
 * the picture of the settings form from `TokenForm`.
 */
import { useEffect } from 'react'
import { CASH_REGISTER_STEPS } from './content/cashRegisterSteps'
import { InfoPage } from './info/InfoPage'
import { setPageMeta } from './marketing/pageMeta'
import { Prose } from './prose/Prose'

/**
 * The backticks are part of the text handed to `Prose`; put straight into JSX they would be shown
 * as typed.
 */
const CABINET = '`kasa.vchasno.ua`'
const SETTINGS_PATH = 'Налаштування → ФОПи → Фіскальні чеки (ПРРО)'

const TokenForm = () => (
  <>
    <figure>
      <img src="/vchasno-kasa-guide-step.png" alt="Форма підключення Вчасно.Каса в налаштуваннях Kordyx" />
      <figcaption>{SETTINGS_PATH}</figcaption>
    </figure>
    <Prose source="**Автоматично:** фіскальний номер каси Kordyx дізнається з токена, вводити його не треба." />
  </>
)

export default function CashRegisterGuidePage() {
  // The empty dependency list sets the title, description and path after mounting, not on each
  // render.
  useEffect(() => {
    setPageMeta({
      title: 'Вчасно.Каса в Kordyx',
      description: 'Покрокова інструкція підключення фіскалізації Вчасно.Каса в Kordyx.',
      path: '/integrations/vchasno-kasa',
    })
  }, [])
  // Step numbers have a fixed leading zero, so index 0 reads 01 and index 8 reads 09; the pattern
  // suits up to nine steps. Headings serve as React keys and must differ from one another.
  return (
    <InfoPage>
      <main>
        <div className="guide-brands">
          <img src="/kordyx-logo.png" alt="" width={30} height={30} />
          <span>Kordyx</span>
          <span>×</span>
          <span>Вчасно.Каса</span>
        </div>
        <h1>Підключення Вчасно.Каса</h1>
        <p>Чеки за замовленнями Prom і Rozetka видаються одним натиском із картки, без перенесення даних у ПРРО.</p>
        <ol className="guide-steps">
          {CASH_REGISTER_STEPS.map(({ heading, text, isPictured }, at) => (
            <li key={heading}>
              <span>0{at + 1}</span>
              <div>
                <h2>{heading}</h2>
                <Prose source={text} />
                {isPictured && <TokenForm />}
              </div>
            </li>
          ))}
        </ol>
        <Prose source={`Питання про конкретну касу чи токен — до підтримки Вчасно в кабінеті ${CABINET}.`} />
        <p>Питання про кнопку чека — у чат підтримки в Kordyx.</p>
        <a href="/">← Kordyx</a>
      </main>
    </InfoPage>
  )
}
