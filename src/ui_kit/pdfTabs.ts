import { closeWindowQuietly, showBlobInWindow } from '@/core/files'
import { openPdfPlaceholderWindow } from './openPdfPlaceholderWindow'

export interface PdfJob {
  /** Title of the tab while the file is on its way. */
  title: string
  /** Of the file, where the browser lets no tab open. */
  name: string
  /** Answers nothing when there is nothing to show after all. */
  load: () => Promise<Blob | null>
}

/**
 * Files that follow from one click, each in a tab of its own. Call it within the click: a tab that opens later is
 * blocked. One that fails closes its tab, and the next one still runs.
 */
export async function showPdfs<J extends PdfJob>(jobs: readonly J[], onProblem: (job: J, problem: unknown) => void) {
  const opened = jobs.map((job) => ({ job, tab: openPdfPlaceholderWindow(job.title) }))
  for (const { job, tab } of opened)
    try {
      const file = await job.load()
      if (file) showBlobInWindow(tab, file, job.name)
      else closeWindowQuietly(tab)
    } catch (problem) {
      closeWindowQuietly(tab)
      onProblem(job, problem)
    }
}
