/*
 * Lays out the assistant's current step from what useAssistant returns: progress, alerts, an offer
 * of the tour, the scene's card, and tips or starter chips around it. What is pressed in the tour
 * offer or the card goes back through `run` as a code such as 'tour:start'.
 */
import { pluralUk } from '@/core/format'
import { AlertsBlock, TipsBlock } from '../alerts/blocks'
import { StarterChips } from '../chat/ChatView'
import { ONBOARDING_STEP_IDS, onboardingProgress } from '../onboarding'
import { useAssistant } from '../widget/useAssistant'
import { Choice, SceneCard, Segments } from './SceneCard'

export function StepView() {
  const { state, step, scene, panel, alerts, run, stops } = useAssistant()
  const progress = step && ONBOARDING_STEP_IDS.includes(step) ? onboardingProgress(state) : null
  // On the intro step this waits for a chosen mode, because until then the opening scene may offer
  // 'tour:start' itself.
  const offersTour =
    stops.length > 0 && step && !panel.introFilm && state.tour !== 'done' && (step !== 'intro' || state.answers?.mode)
  // With no step left and alerts on top, the card below them drops its clip and film and keeps its
  // words and actions.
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
      {/* Orders from before the first visit reproach a newcomer with nothing. */}
      {step !== 'wow' && <AlertsBlock />}
      {offersTour && (
        <Choice
          icon="tour"
          title="Екскурсія по Kordyx"
          sub={`${stops.length} ${pluralUk(stops.length, 'коротке відео', 'короткі відео', 'коротких відео')} · 3 хв`}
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
