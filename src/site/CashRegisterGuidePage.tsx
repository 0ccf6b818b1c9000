import { useEffect } from 'react'
import { InfoPage } from './info/InfoPage'
import { setPageMeta } from './marketing/pageMeta'
import { Prose } from './prose/Prose'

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

const STEPS = [
  {
    heading: 'Відкрий налаштування каси у Вчасно',
    text: `Увійди в кабінет ${CABINET} і в лівому меню відкрий «Торгові точки та каси».`,
  },
  {
    heading: 'Згенеруй токен каси',
    text: 'Обери касу, далі Дії з касою → Налаштування → розділ «Токен» → «Згенерувати». Скопіюй значення.',
  },
  {
    heading: 'Встав токен у Kordyx',
    text: 'Відкрий Налаштування → ФОПи → «Фіскальні чеки (ПРРО)», вкладку «Вчасно.Каса», і встав значення в поле «Токен каси».',
    picture: <TokenForm />,
  },
  {
    heading: 'Обери податкову групу',
    text: 'Вона має відповідати справжній системі оподаткування ФОПа: 2 — без ПДВ, 1 — ПДВ 20 % тощо. За неправильну ставку в чеках податкова може оштрафувати.',
  },
  {
    heading: 'Готово — видавай чеки з картки замовлення',
    text: 'Коли токен збережено, біля кожного оплаченого замовлення Prom чи Rozetka зʼявляється кнопка фіскального чека. Чек створює Вчасно.Каса, а його номер і QR повертаються в замовлення.',
  },
]

export default function CashRegisterGuidePage() {
  useEffect(() => {
    setPageMeta({
      title: 'Вчасно.Каса в Kordyx',
      description: 'Покрокова інструкція підключення фіскалізації Вчасно.Каса в Kordyx.',
      path: '/integrations/vchasno-kasa',
    })
  }, [])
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
          {STEPS.map(({ heading, text, picture }, at) => (
            <li key={heading}>
              <span>0{at + 1}</span>
              <div>
                <h2>{heading}</h2>
                <Prose source={text} />
                {picture}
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
