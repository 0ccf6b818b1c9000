import type { CreativeJobRecord, MotionResult } from '@/ads/generation'
import { tryAi } from '../core/ai'
import { kyivDay } from '../core/days'
import { type Due, progressOf } from '../core/due'
import type { Store } from '../core/facts'
import { playsIn } from '../core/played'
import { refuse } from '../core/refusal'
import { addCreative, addPicture } from './creativeFacts'
import { clip } from './creativeFiles'
import type { PictureRecipe } from './pictures'

type Output = { title: string } & ({ recipe: PictureRecipe } | { clip: string })
type Labels = Pick<CreativeJobRecord, 'template_label' | 'voice_label' | 'styles_label' | 'sizes_label' | 'angle'>

interface NewJob {
  kind: CreativeJobRecord['kind']
  project_id: number
  lasts_ms: number
  labels: Labels
  outputs: Output[]
  /** Told once the job is done. */
  result?: MotionResult
}
interface JobFacts extends NewJob {
  id: number
  state: 'waiting' | 'done' | 'failed'
  created_at: string
  starts_at: string
  steering: string
  result_creative_ids: number[]
}
declare module '../core/facts' {
  interface Facts {
    adJob: JobFacts
  }
}

export const DAY_LIMITS = { simple: 20, motion: 5 }
const SLOWER = 5
const STATUS_LABELS = { queued: 'У черзі', running: 'Створюємо', done: 'Готово', failed: 'Помилка' }

/** The landing's brand: a word in it steers the played AI. */
export function steeringOf(store: Store, projectId: number): string {
  const landing = store.landing.get(projectId)
  return (landing?.draft_config ?? landing?.config)?.brand ?? ''
}

/** A job that has failed costs nothing. */
export const jobsOfToday = (store: Store, now: Date, isMotion: boolean) =>
  store.adJob
    .all()
    .filter(
      (job) =>
        (job.kind === 'motion') === isMotion && job.state !== 'failed' && kyivDay(job.created_at) === kyivDay(now),
    )

const waitingJobs = (store: Store) => store.adJob.where('state', 'waiting').toSorted((one, other) => one.id - other.id)

/** It begins when the one before it ends. */
export function queueJob(store: Store, job: NewJob, now: Date): JobFacts {
  const isMotion = job.kind === 'motion'
  const limit = isMotion ? DAY_LIMITS.motion : DAY_LIMITS.simple
  if (jobsOfToday(store, now, isMotion).length >= limit)
    refuse(429, `Це перевищить денний ліміт ${isMotion ? 'відео з озвучкою' : 'генерацій'}: ${limit} на добу`)
  const ends = waitingJobs(store).map(({ starts_at, lasts_ms }) => Date.parse(starts_at) + lasts_ms)
  const steering = steeringOf(store, job.project_id)
  return store.adJob.put({
    ...job,
    steering,
    id: store.adJob.nextId(),
    lasts_ms: job.lasts_ms * (playsIn('slow', steering) ? SLOWER : 1),
    state: 'waiting',
    created_at: now.toISOString(),
    starts_at: new Date(Math.max(now.getTime(), ...ends)).toISOString(),
    result_creative_ids: [],
  })
}

function addOutput(store: Store, { project_id }: JobFacts, output: Output, at: string) {
  if ('recipe' in output) return addPicture(store, project_id, output.title, output.recipe, at)
  return addCreative(store, { kind: 'video', title: output.title, project_id, ...clip(output.clip) }, at)
}

export const finishJobs: Due = ({ store, now }) => {
  for (const job of waitingJobs(store)) {
    const { isOver, ends_at } = progressOf(job.starts_at, now, job.lasts_ms)
    if (!isOver) return
    const asked = { feature: `ads_${job.kind}`, prompt: job.steering, images: job.outputs.length }
    const made = tryAi(store, asked, ends_at, () =>
      job.outputs.map((output) => addOutput(store, job, output, ends_at).id),
    )
    store.adJob.put({ ...job, state: made ? 'done' : 'failed', result_creative_ids: made ?? [] })
  }
}

export function jobRecord(store: Store, job: JobFacts, now: Date): CreativeJobRecord {
  const { id, kind, project_id, created_at, state, result_creative_ids } = job
  const place = waitingJobs(store).findIndex((one) => one.id === id)
  const status = state !== 'waiting' ? state : place === 0 ? 'running' : 'queued'
  return {
    id,
    kind,
    project_id,
    created_at,
    result_creative_ids,
    status,
    ...job.labels,
    ...(state === 'done' && job.result),
    status_label: STATUS_LABELS[status],
    queue_pos: Math.max(place, 0),
    progress: progressOf(job.starts_at, now, job.lasts_ms).share,
    count: job.outputs.length,
    error: state === 'failed' ? 'ШІ не зміг створити креатив. Спробуйте ще раз трохи згодом' : undefined,
  }
}
