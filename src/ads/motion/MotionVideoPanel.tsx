/*
 * Brings together the product choice, the order form, the latest matching job and its facts. The
 * product picked here drives the options request, and the form appears once those options have
 * loaded. The form is keyed by product, so switching remounts it; the brief wizard inside depends
 * on this, because it reads its saved state only at mount.
 */
import { Clapperboard } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { useCreativeJobs, useMotionOptions } from '../creativeData'
import { type GeneratorProps, useChosenProject, useStoredChoices } from '../generators/generatorParts'
import { Panel, ReadState } from '../hub/parts'
import { MotionFactSheet } from './MotionFactSheet'
import { MotionJobCard } from './MotionJobCard'
import { type MotionChoices, MotionOrderForm, startLabel } from './MotionOrderForm'
import './motion.css'

const HINT =
  'Досліджуємо товар, пишемо сценарій лише з перевірених фактів, озвучуємо українським голосом і монтуємо ролик 9:16 для Reels і Stories. Назви магазину і коду моделі в ролику немає.'
const FIRST_CHOICES = { project: '', template: 'auto', voice: 'andriy', kitStyles: [] }

export function MotionVideoPanel(props: GeneratorProps) {
  // The order of the spreads matters: stored values override the defaults, and the mode comes
  // last, so a stored mode gives way to 'style'.
  const [choices, change] = useStoredChoices<MotionChoices>('adshub_motion', (stored) => ({
    ...FIRST_CHOICES,
    ...stored,
    mode: 'style',
  }))
  const { project, chosen, field } = useChosenProject(props, choices.project)
  // Runs during render, so the condition is essential: once the stored product equals the chosen
  // one, no further change is made.
  if (chosen !== choices.project) change({ project: chosen })
  const options = useMotionOptions(project)
  const jobs = useCreativeJobs().data
  // Takes the first motion job in the list, for the chosen product or for any product when none is
  // chosen. The id is turned into a string because the chosen product is one.
  const job = jobs?.items.find(
    ({ kind, project_id }) => kind === 'motion' && (!project || String(project_id) === project),
  )
  const dayLine = jobs && `сьогодні ${jobs.motion_day_used} з ${jobs.motion_day_limit}`

  return (
    <Panel label="[ ВІДЕО З ОЗВУЧКОЮ ]" hint={HINT}>
      {field}
      {project ? (
        <ReadState read={options} />
      ) : (
        <div className="ah-row">
          <Button size="lg" kind="primary" icon={Clapperboard} disabled>
            {startLabel(choices)}
          </Button>
          <span className="ah-hint">Оберіть товар</span>
        </div>
      )}
      {options.data && (
        <MotionOrderForm
          key={project}
          {...{ project, choices, dayLine }}
          options={options.data}
          onChange={change}
          toast={props.toast}
        />
      )}
      <MotionJobCard job={job} />
      <MotionFactSheet research={job?.brief ?? options.data?.brief} />
    </Panel>
  )
}
