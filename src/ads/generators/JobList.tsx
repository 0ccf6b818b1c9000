/*
 * Shows the generation jobs under a generator and tells of those that end. The full job list goes
 * to a watcher, which compares each status with the one it saw before, refreshes the library when
 * something is done and raises toasts. The display takes only the first few jobs: the active ones
 * stay in view, and a button opens the rest as history. Titles and ages are worked out anew on
 * each render.
 */
import { useEffect, useRef, useState } from 'react'
import { useNow } from '@/core/useNow'
import { Button } from '@/ui_kit/Button'
import { adsCount, adsParseTime } from '../adsFormat'
import { refreshLibrary } from '../creativeData'
import { productNameIn } from '../creatives/ProjectSelect'
import { type CreativeJobRecord, isJobActive } from '../generation'
import { Figure } from '../hub/parts'
import type { Toast } from '../hub/tabs'
import { type GeneratorProps, JobPill } from './generatorParts'

const RECENT_JOBS = 6

export const picturesCount = (count: number) => adsCount(count, 'картинка', 'картинки', 'картинок')

/**
 * Kinds other than motion and video reach the last line, where posters get a plain word and the
 * rest a counted noun.
 */
function jobTitle({ kind, template_label, voice_label, styles_label, sizes_label, count }: CreativeJobRecord) {
  if (kind === 'motion') return `Відео з озвучкою · ${template_label} · ${voice_label}`
  if (kind === 'video') return `Відео 15 с · ${styles_label}`
  return `${kind === 'poster' ? 'Постери' : picturesCount(count)} · ${styles_label} · ${sizes_label}`
}

function jobAge(created_at: string) {
  // A time that cannot be parsed counts as now, so it gives 0 minutes and reads as just created.
  // 125 minutes are rounded down to 2 hours.
  const minutes = Math.floor((Date.now() - (adsParseTime(created_at)?.getTime() ?? Date.now())) / 60_000)
  if (minutes < 1) return 'щойно'
  return minutes < 60 ? `${minutes} хв тому` : `${Math.floor(minutes / 60)} год тому`
}

/** Tells of the jobs that have ended since the answer before. */
function useCompletionWatcher(jobs: CreativeJobRecord[], toast: Toast) {
  const known = useRef(new Map<number, string>())
  useEffect(() => {
    // A job not seen before falls back to the status asked about, so it never counts as a change:
    // jobs already finished when the list first loads stay silent. With 7 known as running and now
    // done, 7 is reported.
    const became = (status: string) =>
      jobs.filter((job) => job.status === status && (known.current.get(job.id) ?? status) !== status)
    // Both comparisons have to run before the map below is replaced, or no change would ever be
    // found. Of several failures only the first is kept.
    const [done, [failed]] = [became('done'), became('failed')]
    known.current = new Map(jobs.map(({ id, status }) => [id, status]))
    if (done.length > 0) {
      void refreshLibrary()
      // One job can yield several creatives, so the toast counts result ids, not jobs.
      const count = done.flatMap(({ result_creative_ids }) => result_creative_ids).length
      toast(`Готово: ${adsCount(count, 'новий креатив', 'нові креативи', 'нових креативів')}`)
    }
    if (failed) toast(failed.error || 'Не вдалося створити креативи', true)
  }, [jobs, toast])
}

export function JobList({ jobs, projects, toast }: GeneratorProps & { jobs: CreativeJobRecord[] }) {
  const [isHistoryShown, setHistoryShown] = useState(false)
  useCompletionWatcher(jobs, toast)
  useNow(60_000)
  // The button's number comes from this slice too: 6 recent with 2 active gives 4. The watcher
  // above still gets every job.
  const recent = jobs.slice(0, RECENT_JOBS)
  const active = recent.filter(isJobActive)
  return (
    <>
      {(isHistoryShown ? recent : active).map((job) => (
        <div key={job.id} className="ah-named">
          <JobPill job={job} placeSuffix="-й" />
          <Figure note={`${productNameIn(projects, job.project_id)} · ${jobAge(job.created_at)}`}>
            {jobTitle(job)}
          </Figure>
          {job.status === 'failed' && <small data-ink="bad">{job.error}</small>}
        </div>
      ))}
      {active.length < recent.length && (
        <div>
          <Button kind="ghost" aria-expanded={isHistoryShown} onClick={() => setHistoryShown(!isHistoryShown)}>
            Історія генерацій · {recent.length - active.length}
          </Button>
        </div>
      )}
    </>
  )
}
