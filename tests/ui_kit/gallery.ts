/*
 * Builds the kit's page with Vite into a fresh temporary directory, serves it from a local preview
 * server and gives the tests a `baseURL` that points there. The address has worker scope, so a
 * worker builds once and its tests share the server; what follows `use` stops it and deletes the
 * build.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { test as base } from '@playwright/test'
import react from '@vitejs/plugin-react'
import { build, preview } from 'vite'

/** The kit's own page, built with React's checks on: there every effect runs twice. */
export const test = base.extend<object, { address: string }>({
  address: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the names of this pattern
    async ({}, use) => {
      const outDir = mkdtempSync(path.join(tmpdir(), 'kordyx-kit-'))
      await build({
        configFile: false,
        plugins: [react()],
        resolve: { tsconfigPaths: true },
        mode: 'development',
        logLevel: 'error',
        define: { 'process.env.NODE_ENV': '"development"' },
        build: { outDir, minify: false, rolldownOptions: { input: 'kit.html' } },
      })
      // Port 0 lets the system pick a free one, so parallel workers don't collide.
      const server = await preview({
        build: { outDir },
        preview: { port: 0, host: '127.0.0.1', proxy: {} },
        logLevel: 'error',
      })
      await use(server.resolvedUrls?.local[0] ?? '')
      await server.close()
      rmSync(outDir, { recursive: true, force: true })
    },
    { scope: 'worker' },
  ],
  baseURL: ({ address }, use) => use(address),
})
export { expect } from '@playwright/test'
