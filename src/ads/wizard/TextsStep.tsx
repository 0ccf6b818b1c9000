/*
 * Draws the ad text step: a button that asks for generated texts, and a box for each text that may
 * be given. Nothing is kept here: a box reads its text from wizard.state and sends a whole new
 * `texts` object through wizard.update. Complaints come from wizard.issues and find their box by a
 * field name such as `headlines.0`.
 */
import { Sparkles } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { AD_TEXT_COUNTS, AD_TEXT_LIMITS, type AdTextKind } from '../campaign'
import { Field, Loading } from '../hub/parts'
import type { Wizard } from './useCampaignWizard'

const LABELS = { primary: 'Основний текст', headlines: 'Заголовок', descriptions: 'Опис' }

function AdTextField({ wizard, kind, place }: { wizard: Wizard; kind: AdTextKind; place: number }) {
  const { texts } = wizard.state
  const text = texts[kind][place] ?? ''
  const Box = kind === 'primary' ? 'textarea' : 'input'
  // Copies the list instead of changing it, and makes it long enough to reach this place. With
  // ['A'] stored, typing 'B' at place 2 gives ['A', null, 'B'], so a skipped place is null and not
  // a hole.
  function change(typed: string) {
    const length = Math.max(texts[kind].length, place + 1)
    const list = Array.from({ length }, (_, index) => (index === place ? typed : (texts[kind][index] ?? null)))
    wizard.update({ texts: { ...texts, [kind]: list } })
  }
  // Going over the limit colours the counter but does not cut the text; a text of just the limit's
  // length is still fine.
  const counter = (
    <span data-ink={text.length > AD_TEXT_LIMITS[kind] ? 'bad' : undefined}>
      {text.length} / {AD_TEXT_LIMITS[kind]}
    </span>
  )
  return (
    <Field label={`${LABELS[kind]} ${place + 1}`} note={counter}>
      <Box className="ah-input" value={text} onChange={({ target }) => change(target.value)} />
      {wizard.issues
        .filter(({ field }) => field === `${kind}.${place}`)
        .map(({ phrase, reason, severity }) => (
          <small key={`${phrase} ${reason}`} data-ink={severity === 'block' ? 'bad' : 'warn'}>
            {phrase ? `«${phrase}» — ${reason}` : reason}
          </small>
        ))}
    </Field>
  )
}

export function TextsStep({ wizard }: { wizard: Wizard }) {
  const { generate, isBusy, note } = wizard.generation
  // Looks at the list and not at the words: a box that was typed in and cleared leaves [''], which
  // is not empty.
  const isEmpty = wizard.state.texts.primary.length === 0

  const boxes = (kind: AdTextKind) =>
    [...Array(AD_TEXT_COUNTS[kind]).keys()].map((place) => (
      <AdTextField key={`${kind}.${place}`} {...{ wizard, kind, place }} />
    ))

  return (
    <>
      <div className="ah-row">
        <Button size="lg" icon={Sparkles} isBusy={isBusy} onClick={generate}>
          {isEmpty ? 'Згенерувати ШІ' : 'Згенерувати ще раз'}
        </Button>
        <span className="ah-hint">{note}</span>
      </div>
      {isBusy && isEmpty ? (
        <Loading text="Пишемо тексти — до хвилини" />
      ) : (
        <fieldset className="ah-columns" disabled={isBusy}>
          <div className="ah-stack">{boxes('primary')}</div>
          <div className="ah-stack">
            {boxes('headlines')}
            {boxes('descriptions')}
          </div>
        </fieldset>
      )}
      <p className="ah-hint">
        Основний текст до 125 символів (головне — у перших 44, далі Meta ховає під «Ще»), заголовок до 40, опис до 27.
        Не звертайтесь до особистих обставин людини («ваш кіт голодує», «ваша зайва вага») — Meta таке блокує. Червоним
        — що не пропустимо.
      </p>
    </>
  )
}
