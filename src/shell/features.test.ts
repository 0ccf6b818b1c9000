/*
 * Collects the entries of the feature table whose target is missing, so that a failure names them.
 */
import { isDeepStrictEqual } from 'node:util'
import { expect, test } from 'vitest'
import { FEATURES } from './features'
import { PAGES } from './pages'

test('every feature leads to a page or a section of the settings that exists', async () => {
  const { FEATURE_ENTRIES } = await FEATURES.load()
  const { SETTINGS_SECTIONS } = await import('@/settings/sections')
  const astray = FEATURE_ENTRIES.filter(({ go }) => {
    if (go && 'page' in go) return !(go.page in PAGES)
    // The whole `detail` must equal `{ section: key }`; a further field in it would count as
    // astray.
    if (go && 'detail' in go)
      return !SETTINGS_SECTIONS.some(({ key }) => isDeepStrictEqual(go.detail, { section: key }))
    return false
  })
  expect(astray).toEqual([])
})
