/*
 * Lists the setup hints that concern one section, along with the global ones, and lets the user
 * act on them or hide them. Which hints are hidden is kept by the hints module and not in React
 * state, so it is read anew on every render.
 */
import { Info, TriangleAlert, X } from 'lucide-react'
import { useState } from 'react'
import { activeHintDismissals, dismissHint, runHintAction, useSetupHints } from '@/core/hints'
import './setup/SetupHints.css'

/** What the server found missing in the setup, as slim lines above a page. */
export default function SetupHints({ section = 'global', max = 3 }: { section?: string; max?: number }) {
  // Dismissing changes nothing that React watches. A fresh object never equals the last one, so
  // setting it forces the render that leaves the hint out.
  const [, redraw] = useState<unknown>()
  const dismissed = activeHintDismissals()
  // The cut comes after the filter, so a hidden hint makes room for the next: of five matching
  // hints three are shown, and dismissing one brings up the fourth.
  const hints = useSetupHints()
    .filter((hint) => [section, 'global'].includes(hint.section) && !(hint.id in dismissed))
    .slice(0, max)
  function handleDismiss(id: string) {
    dismissHint(id)
    redraw({})
  }
  // Without hints no empty list is left above the page.
  if (hints.length === 0) return null
  return (
    <ul className="setup-hints" aria-label="Підказки з налаштування">
      {hints.map(({ id, severity, title, description, cta_label, cta_action, dismissable }) => (
        <li key={id} data-level={severity}>
          {severity === 'critical' || severity === 'warning' ? (
            <TriangleAlert size={14} aria-hidden />
          ) : (
            <Info size={14} aria-hidden />
          )}
          <p>
            <b>{title}</b> <span>{description}</span>
          </p>
          {cta_label && (
            <button type="button" onClick={() => runHintAction(cta_action)}>
              {cta_label} →
            </button>
          )}
          {dismissable && (
            <button
              type="button"
              title="Сховати на день"
              aria-label="Сховати на день"
              onClick={() => handleDismiss(id)}
            >
              <X size={14} />
            </button>
          )}
        </li>
      ))}
    </ul>
  )
}
