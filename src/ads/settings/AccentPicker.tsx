/*
 * Lets the user choose the interface accent from presets, a native colour input or a typed hex
 * code, and shows a sample button with the contrast of its text. Each of these routes, and the
 * reset button too, ends in choose, which normalizes the colour, applies it and only then updates
 * the state. The state has two parts: the last accepted colour, and the raw text of the code
 * field, which may be unfinished.
 */
import { Check, RotateCcw } from 'lucide-react'
import { useState } from 'react'
import { Button, buttonClass } from '@/ui_kit/Button'
import { ADS_ACCENT_PRESETS, ADS_DEFAULT_ACCENT, applyAdsAccent, loadAdsAccent } from '../accent'
import { adsFormatNumber } from '../adsFormat'
import { contrastRatio, inkOn, normalizeHexColor } from '../colors'
import { Panel } from '../hub/parts'

const HINT =
  'Колір кнопок, вкладок і підсвітки в Ads Hub і редакторі лендинга. Зелений і червоний у висновках не змінюються — вони означають «добре» і «погано». Зберігається в цьому браузері.'

export function AccentPicker() {
  const [accent, setAccent] = useState(loadAdsAccent)
  // Kept apart from accent so that a half-typed code can stay in the field without recolouring the
  // interface. Leaving the field puts accent back, which drops an unfinished code.
  const [code, setCode] = useState(accent)

  // Text that normalizeHexColor turns down changes nothing, so accent stays the last good colour.
  function choose(text: string) {
    const color = normalizeHexColor(text)
    if (!color) return
    applyAdsAccent(color, true)
    setAccent(color)
    setCode(color)
  }
  // Typing "#1a2b3" only fills the field, while "#1a2b3c" goes on to choose, whose later setCode
  // replaces the typed text with the normalized one.
  function handleCode(text: string) {
    setCode(text)
    // Three digits are a colour too, but here they are only the first half of one.
    if (text.replace('#', '').length === 6) choose(text)
  }

  // Presets match by exact string, so a colour outside the list leaves all the radios unchecked
  // and gets the general name.
  const name = ADS_ACCENT_PRESETS.find(({ color }) => color === accent)?.name ?? 'Свій колір'
  return (
    <Panel label="[ 04 / ВИГЛЯД ]" title="Колір інтерфейсу" hint={HINT}>
      <div className="ah-row ah-accents">
        <div className="ah-row" role="radiogroup" aria-label="Колір інтерфейсу">
          {ADS_ACCENT_PRESETS.map(({ color, name }) => (
            <label key={color} title={name} style={{ background: color, color: inkOn(color) }}>
              <input
                type="radio"
                name="accent"
                aria-label={name}
                checked={color === accent}
                onChange={() => choose(color)}
              />
              {color === accent && <Check size={16} />}
            </label>
          ))}
        </div>
        <input
          type="color"
          aria-label="Свій колір"
          title="Свій колір"
          value={accent}
          onChange={({ target }) => choose(target.value)}
        />
        <input
          className="ah-input"
          aria-label="Код кольору"
          maxLength={7}
          spellCheck={false}
          value={code}
          onChange={({ target }) => handleCode(target.value)}
          data-replaced
          onBlur={() => setCode(accent)}
        />
        <Button
          size="lg"
          icon={RotateCcw}
          disabled={accent === ADS_DEFAULT_ACCENT}
          onClick={() => choose(ADS_DEFAULT_ACCENT)}
        >
          Скинути
        </Button>
      </div>
      <div className="ah-row">
        <span className={buttonClass({ size: 'lg', kind: 'primary' })}>Так виглядає кнопка</span>
        <span className="ah-hint">
          {name} · контраст тексту {adsFormatNumber(contrastRatio(accent, inkOn(accent)), 1)}:1
        </span>
      </div>
    </Panel>
  )
}
