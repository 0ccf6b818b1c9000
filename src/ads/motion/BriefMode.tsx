/*
 * Draws the guided way to a video script in steps: fill in a brief, choose one of the suggested
 * angles, then go on to the voice. All the state lives in the `wizard` object; these components
 * read it and send changes back through `update`, `askAngles` and `prefill`. A step opens once the
 * one before it has given its result, and a running request locks the whole set of controls.
 */
import { Sparkles } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { Note, Pill } from '../AdsControls'
import { Loading } from '../hub/parts'
import { StepBar } from '../hub/StepBar'
import { MotionBriefStep } from './MotionBriefStep'
import { ANGLES_STEP, BRIEF_STEP, type BriefWizard, MOTION_BRIEF_STEPS, VOICE_STEP } from './useBriefWizard'

/**
 * Keyed by an angle's `kind`; a new kind needs a line here, or its tile has no explanation.
 */
const ANGLE_KIND_HINTS = {
  pain: 'біль → товар знімає її',
  desire: 'бажане життя з товаром',
  objection: 'сумнів → чесна відповідь фактом',
}

interface Props {
  wizard: BriefWizard
  isBusy: boolean
}

/**
 * The choice is written as `angle_id` and read back as `angle`. While there is none, no tile is
 * marked and the button to the voice step stays disabled. Asking for other variants sends along
 * the titles now on screen. The note about missing AI needs `used_ai` to be exactly false, so an
 * unset value doesn't raise it.
 */
function MotionAnglesStep({ wizard: { angles, angle, used_ai, update, askAngles }, isBusy }: Props) {
  return (
    <>
      <p className="ah-hint">
        Три різні підходи до одного ролика. Оберіть той, що найкраще звучить для вашого покупця — сценарій напишемо саме
        за ним.
      </p>
      {used_ai === false && (
        <Note label="[ БЕЗ ШІ ]" tone="warn">
          ШІ тимчасово недоступний — підходи зібрані з вашого брифа.
        </Note>
      )}
      <div className="ah-columns ah-angles" role="radiogroup" aria-label="Підхід до ролика">
        {angles.map(({ id, kind, kind_label, title, hook_screen, beats, template_label }) => (
          <label key={id} className="ah-tile" data-chosen={id === angle?.id}>
            <span className="ah-row">
              <input
                type="radio"
                name="angle"
                aria-label={title}
                checked={id === angle?.id}
                onChange={() => update({ angle_id: id })}
              />
              <Pill>{kind_label}</Pill>
              <small>{ANGLE_KIND_HINTS[kind]}</small>
            </span>
            <b>{title}</b>
            <span>«{hook_screen}»</span>
            <ol className="ah-hint">
              {beats.map(({ t, text }) => (
                <li key={t}>
                  <i>{t}</i> {text}
                </li>
              ))}
            </ol>
            <small>Шаблон: {template_label}</small>
          </label>
        ))}
      </div>
      <div className="ah-row">
        <Button size="lg" kind="primary" disabled={!angle} onClick={() => update({ step: VOICE_STEP })}>
          Далі: голос
        </Button>
        <Button size="lg" isBusy={isBusy} onClick={() => askAngles(angles.map(({ title }) => title))}>
          Інші варіанти
        </Button>
        <Button size="lg" onClick={() => update({ step: BRIEF_STEP })}>
          До брифа
        </Button>
      </div>
    </>
  )
}

/**
 * Without a brief it shows a loading text during a request and otherwise a button to fill one in,
 * so a failed attempt can be repeated. The voice step adds just a summary of the chosen angle
 * here, with a way back to the angles.
 */
export function BriefMode({ wizard, isBusy }: Props) {
  const { step, brief, angles, angle, update } = wizard
  // Indexed by step number, so its order must match `MOTION_BRIEF_STEPS`. With three angles and
  // none chosen it is true, true, false: the bar lets the user reach the angles but not the voice.
  const isOpen = [true, angles.length > 0, Boolean(angle)]
  return (
    // Locked while a request runs: its answer would replace what is typed meanwhile.
    <fieldset className="ah-stack" disabled={isBusy}>
      <StepBar
        titles={MOTION_BRIEF_STEPS}
        current={step}
        isClosed={(one) => !isOpen[one]}
        onChoose={(next) => update({ step: next })}
      />
      {!brief && isBusy && <Loading text="Заповнюємо бриф з даних товару…" />}
      {!brief && !isBusy && (
        <Button size="lg" icon={Sparkles} onClick={wizard.prefill}>
          Заповнити бриф з ШІ
        </Button>
      )}
      {brief && step === BRIEF_STEP && <MotionBriefStep brief={brief} wizard={wizard} isBusy={isBusy} />}
      {step === ANGLES_STEP && <MotionAnglesStep wizard={wizard} isBusy={isBusy} />}
      {step === VOICE_STEP && angle && (
        <p className="ah-row">
          <span>
            Підхід: <b>{angle.title}</b> · {angle.template_label}
          </span>
          <Button onClick={() => update({ step: ANGLES_STEP })}>Змінити</Button>
        </p>
      )}
    </fieldset>
  )
}
