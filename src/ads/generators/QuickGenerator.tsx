/*
 * Orders pictures and a video for one product and shows the jobs that come of it. The remembered
 * choices feed a check that yields either the first thing still missing or null; null enables the
 * button and lets the line beside it describe the order instead. After a successful start a toast
 * appears, and the job list below is reread through rereadJobs. That same read gives the day's
 * usage figures.
 */
import { Film, Sparkles } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { toggled } from '@/core/collections'
import { dotted } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '../AdsControls'
import { rereadJobs, startJob, useCreativeJobs } from '../creativeData'
import { QUICK_SIZES, QUICK_STYLES } from '../generation'
import { Group, Panel, Tick, Tile } from '../hub/parts'
import { type GeneratorProps, useChosenProject, useStoredChoices } from './generatorParts'
import { JobList, picturesCount } from './JobList'

/**
 * Kept in the browser and sent to the server in this same shape, so a renamed field affects both.
 */
interface Choices {
  styles: string[]
  sizes: string[]
  video: boolean
}

/**
 * The order of the checks is the order in which the user is prompted: product, style, then
 * something to make. Null means the order can be sent.
 */
function missingChoice(project: string, { styles, sizes, video }: Choices) {
  if (!project) return 'Оберіть товар'
  if (styles.length === 0) return 'Оберіть стиль'
  // Sizes matter only to pictures, so a video alone is a valid order with no size ticked.
  return sizes.length === 0 && !video ? 'Оберіть формат або відео' : null
}

function orderLine({ styles, sizes, video }: Choices) {
  // Pictures are counted as styles times sizes; the video is not part of this number.
  const count = styles.length * sizes.length
  // The video is described by the first chosen style alone, however many are ticked. With no style
  // this is undefined, but then missingChoice returns a prompt and this line is not shown.
  const firstStyle = QUICK_STYLES.find(({ key }) => key === styles[0])?.label
  // A count of 0 and a video that is off are both falsy and get filtered out. One style in two
  // sizes with video reads as two pictures plus the video; with no sizes only the video part
  // remains, without a plus sign.
  return [count && picturesCount(count), video && `відео (${firstStyle})`].filter(Boolean).join(' + ')
}

export function QuickGenerator(props: GeneratorProps) {
  const { project, field } = useChosenProject(props)
  // An empty stored style list is replaced by the default, yet an empty size list is kept, because
  // it is a legitimate choice for a video-only order. The size and video defaults apply only where
  // the field is absent.
  const [choices, change] = useStoredChoices<Choices>(
    'adshub_gen',
    ({ styles, sizes = ['4x5', '9x16'], video = true }) => ({
      styles: styles?.length ? styles : ['tovarka'],
      sizes,
      video,
    }),
  )
  // While there is data the job list is shown even if jobsError is set; the error with its retry
  // takes the list's place only when there is none.
  const { data: jobs, error: jobsError, mutate } = useCreativeJobs()
  const { write, isBusy, error } = useWrite({ reread: rereadJobs })
  const { styles, sizes, video } = choices
  const missing = missingChoice(project, choices)

  async function generate() {
    await startJob('generate', project, choices)
    props.toast('Додано в чергу — креативи зʼявляться нижче')
  }

  return (
    <Panel
      label="[ ЗГЕНЕРУВАТИ ]"
      hint="Генерація безкоштовна, 20–60 с на ролик, картинки — кілька секунд. Беремо фото, назву, ціну і переваги з лендинга товару."
    >
      {field}
      <Group label="Стиль" note="можна кілька">
        <div className="ah-tiles">
          {QUICK_STYLES.map(({ key, label, hint, swatch: [background, color, button] }) => (
            <Tile key={key} isChosen={styles.includes(key)} onClick={() => change({ styles: toggled(styles, key) })}>
              <span className="ah-swatch" style={{ background, color }}>
                <i />
                <i />
                <i style={{ color: button }} />
              </span>
              <b>{label}</b>
              <small>{hint}</small>
            </Tile>
          ))}
        </div>
      </Group>
      <Group label="Формат">
        <div className="ah-row">
          {QUICK_SIZES.map(({ key, label, hint }) => (
            <Tick key={key} checked={sizes.includes(key)} onChange={() => change({ sizes: toggled(sizes, key) })}>
              {label} <small>{hint}</small>
            </Tick>
          ))}
          <Tick checked={video} onChange={(isOn) => change({ video: isOn })}>
            <Film size={14} aria-hidden="true" />+ відео 15 с
          </Tick>
        </div>
      </Group>
      <div className="ah-row">
        <Button
          size="lg"
          kind="primary"
          icon={Sparkles}
          isBusy={isBusy}
          disabled={missing !== null}
          onClick={() => write(generate)}
        >
          Згенерувати
        </Button>
        <span className="ah-hint">
          {dotted(missing ?? orderLine(choices), jobs && `сьогодні ${jobs.day_used} з ${jobs.day_limit}`)}
        </span>
      </div>
      <ErrorNote error={error} />
      {jobs ? <JobList {...props} jobs={jobs.items} /> : <ErrorNote error={jobsError} onRetry={mutate} />}
    </Panel>
  )
}
