import { useEffect, useId } from 'react'
import { sendEvent } from '@/core/events'
import { useCoversPage } from '@/core/pageCover'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { lockScroll } from '@/ui_kit/layers'
import { ChoiceRows } from './start/ChoiceRows'
import { ConnectWizardStep } from './start/ConnectWizardStep'
import { DesktopLink } from './start/DesktopLink'
import { StartScreen } from './start/StartScreen'
import { activeStep, stepsOf } from './start/steps'
import { type Leading, useWizard } from './start/useWizard'

const askSupport = () => sendEvent('open-support')

/** From "where do you sell" to a connected shop, in one card. */
export default function ConnectShopWizard(leading: Leading) {
  useCoversPage()
  const titleId = useId()
  const isPhone = useIsMobile()
  const wizard = useWizard(leading)
  const { draft, path, choose } = wizard
  useEffect(() => {
    window.scrollTo(0, 0)
    return lockScroll()
  }, [])
  // What comes next must not keep anybody waiting.
  useEffect(() => void import('./FirstSyncProgress'), [])

  const steps = stepsOf(wizard, isPhone)
  const active = activeStep(path, steps)
  return (
    <StartScreen className="start-wizard" aria-labelledby={titleId}>
      <form
        className="start-card"
        onSubmit={(event) => {
          event.preventDefault()
          void wizard.send()
        }}
      >
        <header className="start-head">
          <h1 id={titleId}>
            {isPhone ? 'Підключіть магазин' : 'Підключіть магазин — за 2 хвилини тут будуть ваші замовлення'}
          </h1>
          {!isPhone && <p>Оберіть, де продаєте. Нову Пошту, касу й інші площадки додасте потім у Налаштуваннях.</p>}
        </header>
        {isPhone && draft.choice !== 'none' && <DesktopLink />}

        <ChoiceRows wizard={wizard} isPhone={isPhone} />
        <ol className="start-steps" key={path}>
          {steps.map(({ title, isDone = false, isOptional, hint, body }, index) => (
            <ConnectWizardStep
              key={title}
              n={index + 1}
              done={isDone}
              active={index === active}
              last={index === steps.length - 1}
              compact={isPhone}
              title={
                <>
                  {title}
                  {isOptional && <small> · необовʼязково</small>}
                </>
              }
              hint={hint}
            >
              {body}
            </ConnectWizardStep>
          ))}
        </ol>

        {isPhone && draft.choice !== 'other' && (
          <p className="start-aside">
            Kasta, Епіцентр, OLX чи інша площадка?{' '}
            <button type="button" className="kx-op-link" onClick={() => choose('other')}>
              Додати →
            </button>
          </p>
        )}
        {isPhone ? (
          <p className="start-aside">
            Не виходить?{' '}
            <button type="button" className="kx-op-link" onClick={askSupport}>
              Напишіть нам — підключимо разом
            </button>
          </p>
        ) : (
          <aside className="start-help">
            <p>
              <b>Не виходить або немає часу?</b> Напишіть нам — підключимо разом за 5 хвилин.
            </p>
            <Button onClick={askSupport}>Написати</Button>
          </aside>
        )}
      </form>
    </StartScreen>
  )
}
