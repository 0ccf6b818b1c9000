import { AlertsBlock, TipsBlock } from '../alerts/blocks'
import { StarterChips } from '../chat/ChatView'
import { ONBOARDING_STEP_IDS, onboardingProgress } from '../onboarding'
import { TOUR_STOPS } from '../tour/tourStops'
import { useAssistant } from '../widget/useAssistant'
import { Choice, SceneCard, Segments } from './SceneCard'

export function StepView() {
  const { state, step, scene, panel, alerts, run } = useAssistant()
  const progress = step && ONBOARDING_STEP_IDS.includes(step) ? onboardingProgress(state) : null
  const offersTour = step && !panel.introFilm && state.tour !== 'done' && (step !== 'intro' || state.answers?.mode)
  const isUnderAlerts = alerts.length > 0 && !step && !panel.introFilm
  return (
    <>
      {progress && (
        <Segments
          done={progress.done}
          total={progress.total}
          label={`Початок роботи: ${progress.done} з ${progress.total}`}
          hint={`Початок роботи ${progress.done}/${progress.total}`}
        />
      )}
      <AlertsBlock />
      {offersTour && (
        <Choice
          icon="tour"
          title="Екскурсія по Kordyx"
          sub={`${TOUR_STOPS.length} коротких відео · 3 хв`}
          sign="▶"
          onPress={() => run('tour:start')}
        />
      )}
      <SceneCard
        key={step ?? 'idle'}
        scene={isUnderAlerts ? { ...scene, clip: undefined, intro: false } : scene}
        onRun={run}
      >
        {!step && <TipsBlock />}
      </SceneCard>
      {(!step || step === 'intro') && <StarterChips />}
    </>
  )
}
