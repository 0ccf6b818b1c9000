/*
 * Collects what is needed to order a video in one of three modes and puts the job in the queue.
 * Mode, template, voice and styles belong to the parent and change through onChange; wishes are
 * stored per product, and the brief lives in the wizard. Whatever the mode, everything ends in one
 * order object, which is sent with the voice when the button is pressed. Wizard requests and the
 * order itself use separate writers, so each has its own error and busy state.
 */
import { Clapperboard } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '../AdsControls'
import { rereadJobs, startJob } from '../creativeData'
import type { MotionOptions, MotionWishes } from '../generation'
import { useStoredChoices } from '../generators/generatorParts'
import { Switch } from '../hub/parts'
import type { Toast } from '../hub/tabs'
import { BriefMode } from './BriefMode'
import { MotionTemplatePicker } from './MotionTemplatePicker'
import { StyleGallery, WishFields } from './StyleMode'
import { useBriefWizard, VOICE_STEP } from './useBriefWizard'
import { VoicePicker } from './VoicePicker'

const MODES = [
  ['style', 'Моушн під товар'],
  ['brief', 'Історії з брифом'],
  ['quick', 'Інші шаблони'],
] as const
/**
 * The keys of this object define the mode type in MotionChoices, so a new mode starts here and
 * also needs an entry in MODES and in the order map.
 */
const MODE_LINES = {
  style: 'Сам товар у моушн-графіці: оберіть стиль за прикладом і що сказати',
  brief: 'Ви кажете, кому і про що, — ШІ пропонує 3 підходи',
  quick: 'Шаблон і голос — решту вирішує ШІ',
}

export interface MotionChoices {
  project: string
  mode: keyof typeof MODE_LINES
  template: string
  voice: string
  kitStyles: string[]
}

/**
 * The plural word form suits 2 to 4, which is the range the style gallery allows. No chosen style
 * means the automatic set of three.
 */
export function startLabel({ mode, kitStyles: { length } }: MotionChoices) {
  if (mode !== 'style') return 'Згенерувати відео'
  if (length === 0) return 'Створити 3 ролики (Авто)'
  return length === 1 ? 'Створити ролик' : `Створити ${length} ролики`
}

interface Props {
  project: string
  options: MotionOptions
  choices: MotionChoices
  onChange: (change: Partial<MotionChoices>) => void
  dayLine?: string
  toast: Toast
}

/** A video that is being ordered is not ordered again by whoever leaves the form and comes back. */
const guard = writeGuard()

/** For one product: a late answer for another finds this form gone. */
export function MotionOrderForm({ project, options, choices, onChange, dayLine, toast }: Props) {
  const { mode, voice, kitStyles } = choices
  const request = useWrite()
  const ordering = useWrite({ guard, reread: rereadJobs })
  const wizard = useBriefWizard(project, options.client_brief, request)
  const [wishes, changeWishes] = useStoredChoices<MotionWishes>(`adshub_motion_wishes_${project}`, (stored) => stored)
  const available = options.templates.filter((one) => one.available)
  // A stored template may no longer be available, in which case the first available one is used.
  // With none available this is undefined, and quick mode cannot order.
  const template = (available.find(({ key }) => key === choices.template) ?? available[0])?.key

  // An effect event sees the current wizard without making it a dependency, so later brief changes
  // don't trigger another fill. It asks only when there is neither a brief nor options, so prefill
  // has no edits to confirm.
  const fillEmptyBrief = useEffectEvent(() => !wizard.brief && !wizard.options && wizard.prefill())
  useEffect(() => {
    if (mode === 'brief') void fillEmptyBrief()
  }, [mode])

  // All three entries are built, then the current mode picks one. A falsy result, such as a brief
  // without a chosen approach, disables the button.
  const order = {
    style: { template: 'kit', styles: kitStyles, wishes },
    brief: wizard.brief && wizard.angle && { client_brief: wizard.brief, angle: wizard.angle },
    quick: template && { template },
  }[mode]
  // In brief mode the voice tiles and the order button wait for the wizard's last step; the other
  // modes have no steps.
  const isAtVoice = mode !== 'brief' || wizard.step === VOICE_STEP

  // One order can create several jobs, one per style, so the message follows the count that
  // startJob returns. It is run through ordering.write, keyed by product.
  async function start() {
    const count = await startJob('motion', project, { voice, ...order })
    toast(
      count > 1
        ? `Додано в чергу ${count} ролики різних стилів — зʼявляться тут і в креативах`
        : 'Додано в чергу — ролик зʼявиться тут і в креативах',
    )
  }

  return (
    <>
      <div className="ah-row">
        <Switch label="Режим" options={MODES} value={mode} onChange={(next) => onChange({ mode: next })} />
        <span className="ah-hint">{MODE_LINES[mode]}</span>
      </div>
      {mode === 'style' && <WishFields wishes={wishes} research={options.brief} onChange={changeWishes} />}
      {mode === 'style' && <StyleGallery chosen={kitStyles} onChange={(styles) => onChange({ kitStyles: styles })} />}
      {mode === 'brief' && <BriefMode wizard={wizard} isBusy={request.isBusy} />}
      {mode === 'quick' && (
        <MotionTemplatePicker options={options} template={template} onChoose={(key) => onChange({ template: key })} />
      )}
      {isAtVoice && <VoicePicker voices={options.voices} voice={voice} onChoose={(key) => onChange({ voice: key })} />}
      <ErrorNote error={ordering.error ?? request.error} />
      {isAtVoice && (
        <div className="ah-row">
          <Button
            size="lg"
            kind="primary"
            icon={Clapperboard}
            isBusy={ordering.isBusy || request.isBusy}
            disabled={!order}
            onClick={() => ordering.write(start, { key: project })}
          >
            {startLabel(choices)}
          </Button>
          <span className="ah-hint">{dayLine}</span>
        </div>
      )}
    </>
  )
}
