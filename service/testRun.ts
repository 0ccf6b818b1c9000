import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    runFolder: string
  }
}

/** A folder that all test files of one run share: their demo data is made there once. */
export default function setUp(project: TestProject) {
  const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-run-'))
  const clear = () => rmSync(folder, { recursive: true, force: true })
  project.provide('runFolder', folder)
  project.onTestsRerun(clear)
  return clear
}
