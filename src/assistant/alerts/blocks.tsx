/*
 * Renders the assistant's current alerts and tips as two sections, each of which disappears when
 * its list is empty. Pressing an action reports the item's id and then runs its code. The quiet
 * link beside the actions takes another way: it marks the alert handled or puts the tip off, and
 * runs nothing.
 */
import { Button } from '@/ui_kit/Button'
import type { AssistantAlert } from '../advice'
import { markAlertHandled, putOffTip, report } from '../widget/assistantData'
import { useAssistant } from '../widget/useAssistant'
import { alertButtons } from './alertButtons'
import './alerts.css'

/**
 * Only the first button is primary, so the order that `alertButtons` returns matters. The code
 * doubles as the key and must therefore differ within one alert. What a press does is left to the
 * caller, since the bubble also has to close itself.
 */
export const AlertActions = ({ alert, onRun }: { alert: AssistantAlert; onRun: (code: string) => void }) =>
  alertButtons(alert).map(({ label, go }, place) => (
    <Button key={go} size="lg" kind={place === 0 ? 'primary' : undefined} onClick={() => onRun(go)}>
      {label}
    </Button>
  ))

/**
 * Reports before running, so the press is noted even if the code leads away from the page.
 */
function useReportedRun(kind: 'alerts' | 'tips') {
  const { run } = useAssistant()
  return (id: string, code: string) => {
    report(kind, id)
    run(code)
  }
}

export function AlertsBlock() {
  const { alerts } = useAssistant()
  const run = useReportedRun('alerts')
  if (alerts.length === 0) return null
  return (
    <section className="gb-notes">
      <h3>Зараз важливо</h3>
      {alerts.map((alert) => (
        <article key={alert.id} aria-label={alert.title}>
          <h4>{alert.title}</h4>
          <p className="gb-quiet">{alert.text}</p>
          <div className="gb-buttons">
            <AlertActions alert={alert} onRun={(code) => run(alert.id, code)} />
            <button type="button" className="gb-link" data-end onClick={() => markAlertHandled(alert.id)}>
              ✓ Перевірено
            </button>
          </div>
        </article>
      ))}
    </section>
  )
}

/**
 * A tip has exactly one action, so its button is built here without `alertButtons`.
 */
export function TipsBlock() {
  const { tips } = useAssistant()
  const run = useReportedRun('tips')
  if (tips.length === 0) return null
  return (
    <section className="gb-notes">
      <h3>Поради на сьогодні</h3>
      {tips.map(({ id, title, text, label, go }) => (
        <article key={id} aria-label={title}>
          <h4>{title}</h4>
          <p className="gb-quiet">{text}</p>
          <div className="gb-buttons">
            <Button size="lg" kind="primary" onClick={() => run(id, go)}>
              {label}
            </Button>
            <button type="button" className="gb-link" data-end onClick={() => putOffTip(id)}>
              Не зараз
            </button>
          </div>
        </article>
      ))}
    </section>
  )
}
