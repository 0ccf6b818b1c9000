/*
 * Reads and changes creatives on the server, orders generation jobs and handles the brief of
 * motion videos. The reads are hooks keyed by their address, so changing a creative or starting a
 * job ends by refreshing the addresses it has made stale. What the brief calls return is also
 * written straight into the cached motion options of that product.
 */
import { at } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { formWith, uploadWithProgress } from '@/core/api/upload'
import { useFeed } from '@/core/api/useFeed'
import { adsFetchJson, adsJsonBody, worded } from './adsRequests'
import type { CreativeRecord } from './creative'
import type { BriefState, CreativeJobList, JobOrders, MotionBrief } from './generation'

const CREATIVES = '/api/adshub/creatives'
const OVERVIEW = '/api/adshub/overview'
const STILL = { revalidateOnFocus: false }

interface CreativeFilters {
  isArchive?: boolean
  project?: string
  kind?: string
}
export const useCreatives = ({ isArchive = false, project = '', kind = '' }: CreativeFilters = {}) =>
  useFeed(at('/api/adshub/creatives', { archived: Number(isArchive), project_id: project, kind }))

/**
 * The question mark fits the addresses of the library feed, which carry their filters as a query,
 * and sets them apart from those beneath it, such as /jobs.
 */
export const refreshLibrary = () => refreshKeys(`${CREATIVES}?`, OVERVIEW)

export async function changeCreative(
  id: number,
  change: Partial<Pick<CreativeRecord, 'title' | 'project_id' | 'archived'>>,
) {
  await adsFetchJson(at('/api/adshub/creatives/:id', { id }), adsJsonBody('PATCH', change))
  await refreshLibrary()
}

/** The caller refreshes the library, once for all its files. */
export function uploadCreative(file: File, project: string, onProgress: (share: number) => void) {
  // The product goes along only when one is chosen; spreading an empty string adds no field.
  const form = formWith(file, { title: file.name, ...(project && { project_id: project }) })
  return worded(uploadWithProgress('/api/adshub/creatives/upload', form, onProgress), (status) =>
    status === 413 ? 'Файл завеликий — відео до 95 МБ, фото до 8 МБ' : 'Не вдалося завантажити',
  )
}

/**
 * Asks again every four seconds while a job is active or before the first list has come; 0 ends
 * the polling.
 */
const whileActive = (list: CreativeJobList | undefined) => (!list || list.active ? 4_000 : 0)
export const useCreativeJobs = () => useRead('/api/adshub/creatives/jobs', { refreshInterval: whileActive })

/** After a lost answer they tell whether the job has been ordered. */
export const rereadJobs = () => rereadKeys(`${CREATIVES}/jobs`)

const ordered = <Order extends object>(project: string, order: Order) =>
  adsJsonBody('POST', { project_id: Number(project), ...order })

/**
 * A union of tuples, one for each generator, so the compiler accepts a kind only together with its
 * own order: posters with styles and sizes, motion with a voice.
 */
type AskedJob = { [Kind in keyof JobOrders]: [kind: Kind, project: string, order: JobOrders[Kind]] }[keyof JobOrders]
export async function startJob(...[kind, project, order]: AskedJob) {
  // The kind is also the last part of the address.
  const answer = await adsFetchJson(`/api/adshub/creatives/${kind}`, ordered(project, order))
  await refreshKeys(`${CREATIVES}/jobs`, `${CREATIVES}/motion/options`)
  // An answer without a list of jobs counts as one job.
  return answer.jobs?.length ?? 1
}

export const usePosterStyles = () => useRead('/api/adshub/creatives/posters/styles', STILL)
export const useMotionStyles = () => useRead('/api/adshub/creatives/motion/styles', STILL)
const motionOptions = (project: string) => at('/api/adshub/creatives/motion/options', { project_id: project })
/**
 * Without a product there is nothing to ask for, hence the null key.
 */
export const useMotionOptions = (project: string) => useRead(project ? motionOptions(project) : null, STILL)

/** What the AI has written is paid for: whoever has left its form finds it there on coming back. */
function keepWritten(project: string, change: BriefState) {
  // Changes the options only where they are already known. The new part is laid over the former
  // brief state, so fields it does not name keep their values.
  void setRead(
    motionOptions(project),
    (known) => known && { ...known, client_brief: { ...known.client_brief, ...change } },
  )
  // Not awaited, so the caller gets its answer without waiting for the refresh.
  void refreshKeys(`${CREATIVES}/motion/options`)
}

export async function prefillBrief(project: string) {
  const filled = await adsFetchJson('/api/adshub/creatives/motion/brief/prefill', ordered(project, {}))
  // Earlier angles were written for another brief, so the list is emptied and the choice cleared.
  keepWritten(project, { ...filled, angles: [], angle_id: null })
  return filled
}
export async function proposeAngles(project: string, brief: MotionBrief, exclude: string[]) {
  const proposed = await adsFetchJson('/api/adshub/creatives/motion/angles', ordered(project, { brief, exclude }))
  // The brief is stored along with the angles made from it, and none of them is chosen yet.
  keepWritten(project, { brief, angles: proposed.angles, angle_id: null })
  return proposed
}
