import { lazy, Suspense } from 'react'
import type { AdProjectRecord } from './adProject'
import { refreshAdProjects } from './projectData'

const LandingEditorModal = lazy(() => import('./landing_editor/LandingEditorModal'))

/** Loads the editor when a project is first opened, and re-reads the projects when it closes. */
export function LandingEditorHost({ project, onClose }: { project: AdProjectRecord | null; onClose: () => void }) {
  // The answer to a new project may say nothing of it: it is in the list all the same.
  if (!project?.id) return null
  function handleClose() {
    onClose()
    void refreshAdProjects()
  }
  return (
    <Suspense>
      <LandingEditorModal key={project.id} project={project} onClose={handleClose} />
    </Suspense>
  )
}
