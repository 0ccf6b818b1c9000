import { loadable } from '@/core/loading/loadable'

export const Workspace = loadable(async () => {
  const bundle = await import('./Workspace')
  await bundle.prepareWorkspace()
  return bundle
})

// The start page asks who is here when the workspace is likely next: it is ready by the time of the answer.
if (window.__kxAsked && !window.__kxAsked.isPhone) Workspace.fetch().catch(() => {})
