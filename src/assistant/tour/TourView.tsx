/*
 * Draws one stop of the tour inside the panel: the progress bar, the stop's scene and the buttons
 * that move between stops. The position is `tourIndex` in the shared panel state, so a press
 * changes only that state and the parent then passes in the next `stop`. Finishing also stores the
 * tour as done, while trying things out just closes the panel.
 */
import { ArrowRight } from 'lucide-react'
import { atFirstClick } from '@/core/doublePress'
import { Button } from '@/ui_kit/Button'
import { changeOnboarding } from '../onboardingData'
import { SceneCard, Segments } from '../steps/SceneCard'
import { report } from '../widget/assistantData'
import { useAssistant } from '../widget/useAssistant'
import type { TourStop } from './tourStops'

export function TourView({ stop }: { stop: TourStop }) {
  const { panel, update, step, run, stops } = useAssistant()
  const { tourIndex } = panel
  // `tourIndex` counts from 0: of 5 stops the last has index 4 and is announced as stop 5.
  const isLast = tourIndex === stops.length - 1
  const endLabel = step === 'intro' || step === 'connect' ? 'Налаштуймо мій магазин' : 'До роботи'

  function handleNext() {
    // `tourIndex` is still this render's value, so the report names the stop being left.
    report(`tour_${tourIndex}`, 'next')
    update({ tourIndex: tourIndex + 1 })
  }
  function handleFinish() {
    update({ mode: 'step' })
    void changeOnboarding({ tour: 'done' })
  }
  // Mode and index stay untouched, so the orb opens the panel again at this same stop.
  function handleTry() {
    report(`tour_${tourIndex}`, 'try')
    update({ open: false })
  }
  return (
    <>
      <Segments done={tourIndex} total={stops.length} label={`Зупинка ${tourIndex + 1} з ${stops.length}`} />
      <SceneCard scene={stop} onRun={run} />
      <div className="gb-buttons" data-fill>
        <Button size="lg" kind="primary" onClick={atFirstClick(isLast ? handleFinish : handleNext)}>
          {isLast ? endLabel : 'Далі'} <ArrowRight size={14} aria-hidden />
        </Button>
        {tourIndex > 0 && (
          <Button size="lg" onClick={() => update({ tourIndex: tourIndex - 1 })}>
            Назад
          </Button>
        )}
        <Button size="lg" onClick={handleTry}>
          Спробувати тут
        </Button>
      </div>
      {isLast && (
        <p className="gb-quiet">
          Хочете, покажемо наживо на ваших товарах?{' '}
          <button type="button" className="gb-chip" onClick={() => run('callback:other')}>
            Подзвоніть мені
          </button>
        </p>
      )}
    </>
  )
}
