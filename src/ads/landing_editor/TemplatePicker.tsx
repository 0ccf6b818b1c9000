/*
 * Lists the landing templates as buttons, each with a small sketch drawn from its theme, its name,
 * description and niches. The parent owns the choice: it passes the key in `current` and gets the
 * whole template back through `onPick`.
 */
import { Pill } from '../AdsControls'
import type { LandingTemplate } from '../landingConfig'
import { HintNote } from './EditorControls'

interface Props {
  templates: readonly LandingTemplate[]
  current: string
  onPick: (template: LandingTemplate) => void
  busy: boolean
}

/**
 * The corner is capped at 6 to suit the small drawing: a radius of 20 gives 6, one of 4 stays 4,
 * and a missing one starts as 8 and also ends at 6.
 */
const Sketch = ({ scheme, accent, radius = 8 }: LandingTemplate['theme']) => (
  <span className="le-sketch" data-scheme={scheme}>
    <i />
    <i />
    <i />
    <i style={{ background: accent, borderRadius: Math.min(radius, 6) }} />
  </span>
)

/**
 * A click on the current template does nothing, so its blocks and texts aren't rebuilt by
 * accident; `busy` locks all the buttons.
 */
export const TemplatePicker = ({ templates, current, onPick, busy }: Props) => (
  <>
    <HintNote>Зміна шаблону перебудовує блоки і тексти під новий дизайн. Колір, шрифт і фото зберігаються.</HintNote>
    {templates.map((template) => (
      <button
        key={template.key}
        type="button"
        className="le-template"
        aria-pressed={template.key === current}
        disabled={busy}
        onClick={() => template.key !== current && onPick(template)}
      >
        <Sketch {...template.theme} />
        <span className="le-template-about">
          <span className="le-wrap">
            <b>{template.name}</b>
            {template.key === current && <Pill tone="ok">Поточний</Pill>}
          </span>
          <span className="ah-hint">{template.description}</span>
          <span className="le-wrap">
            {template.niches.map((niche) => (
              <Pill key={niche}>{niche}</Pill>
            ))}
          </span>
        </span>
      </button>
    ))}
  </>
)
