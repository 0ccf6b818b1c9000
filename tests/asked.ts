import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type { Page, TestInfo } from '@playwright/test'

// What each screen asks the server for is known only once it was open: its opening tells the tests that come later.

const fileOf = ({ project }: TestInfo, key: string) => path.join(project.outputDir, 'asked', `${key}.json`)

/** Call it before the screen is opened, and the returned function when it is. */
export function watchAsked(page: Page, info: TestInfo, key: string) {
  const asked = new Set<string>()
  page.on('request', (request) => asked.add(`${request.method()} ${new URL(request.url()).pathname}`))
  return () => {
    const file = fileOf(info, key)
    mkdirSync(path.dirname(file), { recursive: true })
    writeFileSync(file, JSON.stringify([...asked]))
  }
}

/** Method and path of each request; none when the screen was not opened in this run. */
export function askedBy(info: TestInfo, key: string): string[] {
  const file = fileOf(info, key)
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : []
}
