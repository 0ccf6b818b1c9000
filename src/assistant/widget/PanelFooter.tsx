/*
 * Draws the links at the panel's foot, chosen by its mode: a way back from the chat or the tour,
 * and in a step the call-back request, the tour and the quiet mode. Links with a code go through
 * `run`, while leaving a view or changing the quiet mode updates the panel and the stored
 * onboarding state directly.
 */
import { Compass, Phone } from 'lucide-react'
import { changeOnboarding } from '../onboardingData'
import { report } from './assistantData'
import { useAssistant } from './useAssistant'

export function PanelFooter() {
  const { panel, update, state, step, run, stops } = useAssistant()
  // A tour broken off is stored as 'later'. One finished before and now taken again stays 'done',
  // or its link below would disappear.
  function handleBack() {
    update({ mode: 'step' })
    if (panel.mode === 'tour' && state.tour !== 'done') void changeOnboarding({ tour: 'later' })
  }
  if (panel.mode === 'chat' || panel.mode === 'tour')
    return (
      <footer className="gb-foot">
        <button type="button" className="gb-link" onClick={handleBack}>
          {panel.mode === 'tour' ? 'Завершити екскурсію' : step ? '← До кроків' : '← Поради'}
        </button>
      </footer>
    )
  // The call-back form, its confirmation and the quick reply get no footer.
  if (panel.mode !== 'step') return null

  // False with no step at all, and at 'intro' until `answers.mode` is set; true from any other
  // step.
  const isPastFirstChoice = step !== null && (step !== 'intro' || Boolean(state.answers?.mode))
  return (
    <footer className="gb-foot">
      <button
        type="button"
        className="gb-link"
        onClick={() => run(`callback:${step && step !== 'intro' ? step : 'connect'}`)}
      >
        <Phone size={12} aria-hidden /> Зробіть за мене
      </button>
      {isPastFirstChoice && state.tour === 'done' && stops.length > 0 && (
        <button type="button" className="gb-link" onClick={() => run('tour:start')}>
          <Compass size={12} aria-hidden /> Екскурсія
        </button>
      )}
      {state.callback && <span>Дзвінок: {state.callback.label}</span>}
      {step !== 'connect' && step !== 'intro' && <QuietSwitch />}
    </footer>
  )
}

/**
 * Turning the quiet mode on also clears the bubble and closes the panel; turning it off leaves the
 * panel open. The label follows `state.hidden`, with no copy of it kept here.
 */
function QuietSwitch() {
  const { update, state, step } = useAssistant()
  const hidden = Boolean(state.hidden)
  function handlePress() {
    void changeOnboarding({ hidden: !hidden })
    report(step, hidden ? 'quiet_off' : 'quiet_on')
    if (!hidden) update({ bubble: null, open: false })
  }
  const hint = hidden
    ? 'Блимаш знову сам підкаже про проблеми'
    : 'Сам не вискакуватиме, без звуку й нагадувань — лише червона крапка, коли є проблема'
  return (
    <button type="button" className="gb-link" data-end title={hint} onClick={handlePress}>
      {hidden ? 'Вимкнути тихий режим' : 'Тихий режим'}
    </button>
  )
}
