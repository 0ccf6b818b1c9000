/*
 * Sends the chosen files one after another and shows a row for each with its progress or error.
 * Files that fileProblem refuses get a row too but are not sent. After the last file the library
 * is refreshed once if anything arrived, and the caller receives the created records. Batches
 * share one list of rows, so changes find their row by id.
 */
import { useState } from 'react'
import { whileBusy } from '@/core/events'
import { useIsGone } from '@/core/useIsGone'
import { Button } from '@/ui_kit/Button'
import { useFileChooser } from '@/ui_kit/FileButton'
import { creativesCount } from '../adsFormat'
import { adsErrorText } from '../adsRequests'
import type { CreativeRecord } from '../creative'
import { refreshLibrary, uploadCreative } from '../creativeData'
import type { Toast } from '../hub/tabs'
import { ACCEPTED_TYPES, fileProblem } from './fileRules'

interface UploadRow {
  id: string
  file: File
  progress: number
  error: string | null
  /**
   * Kept apart from progress, which can reach 1 before the server has answered.
   */
  isDone?: boolean
}
const DONE_SHOWN_MS = 2_500

/** `view` holds the file picker and the progress rows; `choose` opens the picker. */
export function useCreativeUpload(toast: Toast, project: string, onDone?: (created: CreativeRecord[]) => void) {
  const [rows, setRows] = useState<UploadRow[]>([])
  const isGone = useIsGone()
  // Works on the latest rows, because progress arrives long after the render in which this
  // function was made.
  const change = (id: string, part: Partial<UploadRow>) =>
    setRows((all) => all.map((row) => (row.id === id ? { ...row, ...part } : row)))
  const drop = (isOver: (row: UploadRow) => unknown) => setRows((all) => all.filter((row) => !isOver(row)))

  async function run(files: File[]) {
    // The time joined with the place in the batch tells apart files of the same name.
    const own = files.map((file, place) => ({
      id: `${Date.now()}-${place}`,
      file,
      progress: 0,
      error: fileProblem(file),
    }))
    setRows((all) => [...all, ...own])
    const created: CreativeRecord[] = []
    // The try is inside the loop, so a failed file marks its own row and the next one is still
    // sent.
    for (const { id, file } of own.filter(({ error }) => !error))
      try {
        created.push(await uploadCreative(file, project, (progress) => change(id, { progress })))
        change(id, { progress: 1, isDone: true })
      } catch (problem) {
        const error = adsErrorText(problem)
        change(id, { error })
        // Once the component is gone its rows cannot be seen, so the failure is told by toast.
        if (isGone.current) toast(`${file.name}: ${error}`, true)
      }
    if (created.length > 0) {
      toast(`Завантажено ${creativesCount(created.length)}`)
      await refreshLibrary()
    }
    // Takes away the finished rows of this batch alone. Failed ones stay until they are closed by
    // hand.
    setTimeout(() => drop((row) => row.isDone && own.some(({ id }) => id === row.id)), DONE_SHOWN_MS)
    // Also called when nothing arrived, with an empty list.
    onDone?.(created)
  }

  const chooser = useFileChooser({ accept: ACCEPTED_TYPES, onFiles: (files) => void whileBusy(run(files)) })
  const view = (
    <>
      {chooser.input}
      {rows.map(({ id, file, progress, error }) => (
        <div key={id} className="ah-note" data-tone={error ? 'bad' : undefined}>
          <p className="ah-named">{file.name}</p>
          {error && (
            <span data-ink="bad" role="alert">
              {error}
            </span>
          )}
          {error && <Button onClick={() => drop((row) => row.id === id)}>Закрити</Button>}
          {!error && <progress className="ah-progress" value={progress} title={`${Math.round(progress * 100)}%`} />}
        </div>
      ))}
    </>
  )
  // Finished rows still on display do not count as busy, nor do failed ones.
  return { view, choose: chooser.open, busy: rows.some(({ isDone, error }) => !isDone && !error) }
}
