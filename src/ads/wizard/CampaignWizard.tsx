/*
 * Runs the five-step campaign wizard in a cover over the page. The hook useCampaignWizard holds
 * the state and the actions; this component picks the texts and the step component for the current
 * step and passes the wizard down, so the steps share one state. Moving on goes through
 * wizard.advance, going back or jumping through wizard.goToStep. Leaving is guarded twice: by
 * isBusy and by a check for work that isn't kept yet.
 */
import { Check, X } from 'lucide-react'
import { atFirstClick } from '@/core/doublePress'
import { mayLeave, useOwnPlace } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import type { AdCampaignRecord } from '../campaign'
import { Cover } from '../hub/Cover'
import { StepBar } from '../hub/StepBar'
import type { TabProps } from '../hub/tabs'
import { BudgetStep } from './BudgetStep'
import { CreativesStep } from './CreativesStep'
import { LaunchStep } from './LaunchStep'
import { ProductStep } from './ProductStep'
import { TextsStep } from './TextsStep'
import { useCampaignWizard } from './useCampaignWizard'
import { STEP } from './wizardState'
import './wizard.css'

/**
 * Indexed by state.step, so the order here must agree with the STEP values that choose the step
 * component below. The progress bar takes its length from this list, but the label above the
 * question has 5 written out, so a new step needs a change there as well.
 */
const WIZARD_STEPS = [
  {
    title: 'Товар і лендинг',
    question: 'Що рекламуємо?',
    lead: 'Оберіть товар. Лендинг — сторінка, на яку потрапить покупець після кліку по рекламі. Замовлення з неї падають у CRM.',
    hint: 'Далі — креативи',
    button: 'Далі',
  },
  {
    title: 'Креативи',
    question: 'Які креативи показуємо?',
    lead: 'Оберіть 3–5 відео або фото (можна й один). Кожен піде в окрему групу зі своїм бюджетом — так буде видно, який саме приносить замовлення.',
    hint: 'Далі — тексти',
    button: 'Далі',
  },
  {
    title: 'Тексти',
    question: 'Що написати під рекламою?',
    lead: 'Ми пишемо 5 основних текстів, 5 заголовків і 3 описи. Meta сама підбере, яке поєднання працює краще. Можна поправити будь-який.',
    hint: 'Далі — бюджет',
    button: 'Далі',
  },
  {
    title: 'Бюджет',
    question: 'Скільки витрачати?',
    lead: 'Перевірте цифри товару — з них ми рахуємо, скільки можна платити за одне замовлення. Бюджет на день уже пораховано.',
    hint: 'Далі — інструкція запуску',
    button: 'Готово',
  },
  {
    title: 'Запуск',
    question: 'Запуск в Ads Manager',
    lead: 'Відкрийте Ads Manager у сусідній вкладці і пройдіть кроки по черзі — 10–15 хвилин. Відмічайте зроблене, щоб не збитись.',
    hint: 'Кампанія зʼявиться у списку',
    button: 'Я запустив',
  },
] as const

interface Props extends TabProps {
  /** Without one it continues the unfinished campaign that the browser keeps, or begins a new one. */
  draft?: AdCampaignRecord
  onClose: () => void
}

/**
 * While lack has text, it replaces the hint in the footer and disables the main button, so the
 * user sees what is missing in the place where the next step was announced.
 */
export function CampaignWizard({ draft, toast, go, onOpenProject, onClose }: Props) {
  // The hook gets onClose as well, so it can close the wizard without going through the close
  // function below.
  const wizard = useCampaignWizard(draft, toast, onClose)
  // The launch step is drawn only when saved holds a campaign, because it reads the name, pixel,
  // slug and links from that record and not from the state being edited.
  const { state, project, saved, isBusy, lack } = wizard
  const { step } = state
  // A step number outside the list falls back to the texts of the first step, so the destructuring
  // can't fail.
  const { question, lead, hint, button } = WIZARD_STEPS[step] ?? WIZARD_STEPS[0]
  // Closed during its first save, it would forget the new campaign and make it again next time.
  const place = useOwnPlace(!wizard.isKept)
  // Shared by the cover and the cross button. While a request is running it does nothing, and
  // mayLeave isn't even asked; otherwise onClose runs only if mayLeave agrees.
  const close = () => !isBusy && mayLeave(place) && onClose()
  // Given to the product step for opening a landing in the editor. It doesn't test isBusy itself:
  // the section around the steps is inert while busy, so its buttons can't be pressed then.
  const openEditor: TabProps['onOpenProject'] = (chosen) => {
    // Asked before anything closes, so a refusal leaves the wizard as it was and the editor
    // unopened.
    if (!mayLeave(place)) return
    onClose()
    onOpenProject(chosen)
  }

  // Besides the inert section, the step bar and both footer buttons also stop working while busy,
  // so the step can't be changed from here during a save. The main button's handler is wrapped in
  // atFirstClick, which matters because advance moves the wizard on and a double click could
  // otherwise count twice.
  return (
    <Cover className="ah-wizard" aria-label="Нова кампанія" onClose={close}>
      <header className="ah-stack">
        <div className="ah-wizard-name">
          <div className="ah-heading">
            <span className="ah-label">[ {(project?.product.name || 'Нова кампанія').toUpperCase()} ]</span>
            <h2 className="ah-title">{state.campaignId ? state.name : 'Нова кампанія'}</h2>
          </div>
          <Button size="lg" icon={X} aria-label="Закрити" title="Закрити — зроблене збережеться" onClick={close} />
        </div>
        <StepBar
          titles={WIZARD_STEPS.map(({ title }) => title)}
          current={step}
          onChoose={(next) => !isBusy && wizard.goToStep(next)}
        />
        <progress className="ah-progress" value={step + 1} max={WIZARD_STEPS.length} aria-label="Кроки" />
      </header>
      {/* The key brings each step in scrolled to its top. */}
      <section key={step} className="ah-stack" inert={isBusy}>
        <div className="ah-heading">
          <span className="ah-label" data-ink="accent">{`[ КРОК ${step + 1} / 5 ]`}</span>
          <h3 className="ah-title">{question}</h3>
          <p className="ah-hint">{lead}</p>
        </div>
        {step === STEP.product && <ProductStep wizard={wizard} go={go} onOpenProject={openEditor} />}
        {step === STEP.creatives && <CreativesStep wizard={wizard} toast={toast} />}
        {step === STEP.texts && <TextsStep wizard={wizard} />}
        {step === STEP.budget && <BudgetStep wizard={wizard} />}
        {step === STEP.launch && saved && <LaunchStep wizard={wizard} campaign={saved} toast={toast} go={go} />}
      </section>
      <footer>
        <Button
          size="lg"
          disabled={isBusy}
          data-hidden={step === STEP.product}
          onClick={() => wizard.goToStep(step - 1)}
        >
          Назад
        </Button>
        <span className="ah-hint" data-ink={lack ? 'warn' : undefined}>
          {lack || hint}
        </span>
        <Button
          size="lg"
          kind="primary"
          icon={step === STEP.launch ? Check : undefined}
          isBusy={isBusy}
          disabled={Boolean(lack)}
          onClick={atFirstClick(wizard.advance)}
        >
          {button}
        </Button>
      </footer>
    </Cover>
  )
}
