/*
 * Edits the look of a landing: accent colour, fonts, corner radius, button style and the brand
 * name in the header. The panel keeps no copy of the config; each control turns its choice into a
 * change function for `update`, and the new value comes back through `cfg`. Only the accent's text
 * box has a state of its own, because a half-typed code is not a colour yet. In the theme, null
 * means that the template decides.
 */
import { useState } from 'react'
import {
  BRAND_LIMIT,
  DEFAULT_RADII,
  type LandingConfig,
  type LandingTemplate,
  type LandingTemplateSchema,
  type LandingTheme,
} from '../landingConfig'
import { ChipChoice, Counter, EditorField } from './EditorControls'
import type { UpdateConfig } from './LandingSession'
import { labelOf, RADIUS_LABELS } from './landingLabels'

/**
 * Written in lower case, as typed codes are stored, because a swatch shows as pressed only when
 * the strings are equal.
 */
const LANDING_ACCENT_PRESETS = [
  '#0071e3',
  '#c6ff3d',
  '#ff4a14',
  '#8b6d45',
  '#c8502c',
  '#c2411c',
  '#16a34a',
  '#7c3aed',
  '#db2777',
  '#111111',
]
/**
 * Its value is null, so choosing it stores null over the user's own choice; the fields turn a
 * missing value into null as well, which shows this chip as chosen.
 */
const AS_TEMPLATE = [null, 'Як у шаблоні'] as const

interface AccentProps {
  accent: string | null
  /**
   * The template's accent, shown while none is chosen; it is never stored by being shown.
   */
  usual: string | undefined
  onChange: (accent: string | null) => void
}

function AccentField({ accent, usual, onChange }: AccentProps) {
  /** Holds only while the stored accent is the one that it was typed over. */
  const [typed, setTyped] = useState({ text: accent ?? '', over: accent })
  // Setting state while rendering makes React render again at once, so the old code is not painted
  // beside a new colour. It also ends the repetition, since `over` then equals `accent`.
  if (typed.over !== accent) setTyped({ text: accent ?? '', over: accent })

  function handleType(text: string) {
    setTyped({ text, over: accent })
    // Only a full six-digit code leaves the field: "#FF4" stays as typed text, while "#FF4A14" is
    // stored as "#ff4a14", and the box then takes over the stored spelling.
    if (/^#[\da-f]{6}$/i.test(text)) onChange(text.toLowerCase())
  }
  return (
    <EditorField label="Акцентний колір" hint="Колір кнопок, цін і виділень.">
      <div className="le-accent">
        <input
          type="color"
          aria-label="Обрати колір"
          value={accent ?? usual ?? '#0071e3'}
          onChange={({ target }) => onChange(target.value)}
        />
        <input
          className="ah-input"
          aria-label="Код кольору"
          maxLength={7}
          placeholder={usual ?? '#RRGGBB'}
          value={typed.text}
          onChange={({ target }) => handleType(target.value.trim())}
          data-replaced
        />
        <ChipChoice options={[AS_TEMPLATE]} value={accent} onChange={onChange} />
      </div>
      <div className="le-wrap">
        {LANDING_ACCENT_PRESETS.map((color) => (
          <button
            key={color}
            type="button"
            className="le-swatch"
            title={color}
            style={{ background: color }}
            aria-pressed={color === accent}
            onClick={() => onChange(color)}
          />
        ))}
      </div>
    </EditorField>
  )
}

interface Props {
  cfg: LandingConfig
  schema: LandingTemplateSchema | undefined
  tplTheme: LandingTemplate['theme'] | undefined
  update: UpdateConfig
}

export function LandingStylePanel({ cfg: { theme, brand = '' }, schema, tplTheme, update }: Props) {
  // Merges into the theme of the config that `update` hands over, not the one last rendered, so
  // two quick changes to different keys both stay.
  const style = (change: LandingTheme) => update((config) => ({ ...config, theme: { ...config.theme, ...change } }))
  // Without a schema there are no font pairs and only the template's chip is offered, whereas the
  // radii below fall back to a default list.
  const fonts = (schema?.font_pairs ?? []).map(({ key, name }) => [key, name] as const)
  const radii = (schema?.radii ?? DEFAULT_RADII).map((radius) => [radius, labelOf(RADIUS_LABELS, radius)] as const)
  return (
    <>
      <AccentField accent={theme?.accent ?? null} usual={tplTheme?.accent} onChange={(accent) => style({ accent })} />
      <EditorField label="Шрифти">
        <ChipChoice
          options={[AS_TEMPLATE, ...fonts]}
          value={theme?.font_pair ?? null}
          onChange={(font_pair) => style({ font_pair })}
        />
      </EditorField>
      <EditorField label="Заокруглення">
        <ChipChoice
          options={[AS_TEMPLATE, ...radii]}
          value={theme?.radius ?? null}
          onChange={(radius) => style({ radius })}
        />
      </EditorField>
      <EditorField label="Кнопки">
        <ChipChoice<LandingTheme['button']>
          options={[AS_TEMPLATE, ['fill', 'Заливка'], ['outline', 'Контур']]}
          value={theme?.button ?? null}
          onChange={(button) => style({ button })}
        />
      </EditorField>
      <EditorField
        label="Назва бренду в шапці"
        hint="Порожньо — бренд товару (якщо відомий з маркетплейсу), інакше нічого. Реквізити ФОП — завжди в підвалі."
        right={<Counter count={brand.length} max={BRAND_LIMIT} />}
      >
        {(id) => (
          <input
            id={id}
            className="ah-input"
            maxLength={BRAND_LIMIT}
            value={brand}
            onChange={({ target }) => update((config) => ({ ...config, brand: target.value }))}
          />
        )}
      </EditorField>
    </>
  )
}
