/*
 * Holds what the generator panels share: the product choice, choices remembered in the browser and
 * the pill for a job's state. The hooks keep the state, and the panels send it.
 */
import { useEffect, useState } from 'react'
import type { StorageKey } from '@/core/storage'
import { Pill, Spinner } from '../AdsControls'
import type { AdProjectRecord } from '../adProject'
import { ProjectSelect } from '../creatives/ProjectSelect'
import { type CreativeJobRecord, JOB_STATUS_TONES } from '../generation'
import { Field } from '../hub/parts'
import { loadStoredJson, saveStoredJson } from '../hub/storedJson'
import type { Toast } from '../hub/tabs'

export interface GeneratorProps {
  projects: readonly AdProjectRecord[]
  /** The library's product filter. */
  preselected: string
  toast: Toast
}

/** A panel's product follows the library's filter; one that is not listed (any more) is none. */
export function useChosenProject({ projects, preselected }: GeneratorProps, stored = '') {
  const [chosen, setChosen] = useState(preselected || stored)
  const [followed, setFollowed] = useState(preselected)
  // Setting state during render makes React render again at once, before the children see the old
  // product. Recording the followed value first ends the loop.
  if (followed !== preselected) {
    setFollowed(preselected)
    // Clearing the filter leaves the panel's product as it was.
    if (preselected) setChosen(preselected)
  }
  // Ids are compared as strings, since the choice is one. The raw choice is kept, so it takes
  // effect once its project appears in the list.
  const project = projects.some(({ id }) => String(id) === chosen) ? chosen : ''
  const field = (
    <Field label="Товар">
      <ProjectSelect projects={projects} none="оберіть товар" value={project} onChange={setChosen} />
    </Field>
  )
  return { project, chosen, field }
}

/** Choices that the browser keeps; `complete` fills in what is not stored. */
export function useStoredChoices<T extends object>(key: StorageKey, complete: (stored: Partial<T>) => T) {
  const [choices, setChoices] = useState(() => complete(loadStoredJson<T>(key) ?? {}))
  useEffect(() => saveStoredJson(key, choices), [key, choices])
  // The change is merged at the top level only: a list in it replaces the old list whole.
  return [choices, (change: Partial<T>) => setChoices((known) => ({ ...known, ...change }))] as const
}

/**
 * The place in the queue is shown from the second on: 3 adds the number 3 and the suffix, 1 adds
 * nothing.
 */
export const JobPill = ({ job, placeSuffix }: { job: CreativeJobRecord; placeSuffix: string }) => (
  <Pill tone={JOB_STATUS_TONES[job.status]}>
    {job.status === 'running' && <Spinner />}
    {job.status_label}
    {job.status === 'queued' && job.queue_pos > 1 && ` · ${job.queue_pos}${placeSuffix}`}
  </Pill>
)
