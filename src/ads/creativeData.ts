import { refreshKeys, useRead } from '@/core/api/reads'
import { formWith, uploadWithProgress } from '@/core/api/upload'
import { useFeed } from '@/core/api/useFeed'
import { adsFetchJson, adsJsonBody, worded } from './adsRequests'
import type { CreativeRecord } from './creative'
import type {
  BriefState,
  Choice,
  CreativeJobList,
  MotionAngle,
  MotionBrief,
  MotionOptions,
  StyleSample,
} from './generation'

const CREATIVES = '/api/adshub/creatives'
const OVERVIEW = '/api/adshub/overview'
const STILL = { revalidateOnFocus: false }

export interface CreativeFilters {
  isArchive?: boolean
  project?: string
  kind?: string
}
export const useCreatives = ({ isArchive = false, project = '', kind = '' }: CreativeFilters = {}) =>
  useFeed<{ items: CreativeRecord[] }>(
    `${CREATIVES}?archived=${Number(isArchive)}${project && `&project_id=${project}`}${kind && `&kind=${kind}`}`,
  )

export const refreshLibrary = () => refreshKeys(`${CREATIVES}?`, OVERVIEW)

export async function changeCreative(
  id: number,
  change: Partial<Pick<CreativeRecord, 'title' | 'project_id' | 'archived'>>,
) {
  await adsFetchJson(`${CREATIVES}/${id}`, adsJsonBody('PATCH', change))
  await refreshLibrary()
}

/** The caller refreshes the library, once for all its files. */
export function uploadCreative(file: File, project: string, onProgress: (share: number) => void) {
  const form = formWith(file, { title: file.name, ...(project && { project_id: project }) })
  return worded(uploadWithProgress<CreativeRecord>(`${CREATIVES}/upload`, form, onProgress), (status) =>
    status === 413 ? 'Файл завеликий — відео до 95 МБ, фото до 8 МБ' : 'Не вдалося завантажити',
  )
}

const whileActive = (list: CreativeJobList | undefined) => (list?.active === false ? 0 : 4_000)
export const useCreativeJobs = () => useRead<CreativeJobList>(`${CREATIVES}/jobs`, { refreshInterval: whileActive })

const post = <T>(path: string, project: string, body: object = {}) =>
  adsFetchJson<T>(`${CREATIVES}/${path}`, adsJsonBody('POST', { project_id: Number(project), ...body }))

export async function startJob(kind: 'generate' | 'posters' | 'motion', project: string, order: object) {
  const answer = await post<{ jobs?: unknown[] } | null>(kind, project, order)
  await refreshKeys(`${CREATIVES}/jobs`, `${CREATIVES}/motion/options`)
  return answer?.jobs?.length ?? 1
}

export const usePosterStyles = () =>
  useRead<{ styles: StyleSample[]; sizes: Choice[] }>(`${CREATIVES}/posters/styles`, STILL)
export const useMotionStyles = () => useRead<{ styles: StyleSample[] }>(`${CREATIVES}/motion/styles`, STILL)
export const useMotionOptions = (project: string) =>
  useRead<MotionOptions>(project ? `${CREATIVES}/motion/options?project_id=${project}` : null, STILL)

export async function prefillBrief(project: string) {
  const filled = await post<BriefState>('motion/brief/prefill', project)
  void refreshKeys(`${CREATIVES}/motion/options`)
  return filled
}
export async function proposeAngles(project: string, brief: MotionBrief, exclude: string[]) {
  const proposed = await post<{ angles: MotionAngle[]; used_ai: boolean }>('motion/angles', project, { brief, exclude })
  void refreshKeys(`${CREATIVES}/motion/options`)
  return proposed
}
