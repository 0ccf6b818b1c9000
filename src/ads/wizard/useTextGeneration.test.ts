import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { type AdTexts, EMPTY_AD_TEXTS } from '../campaign'
import { useTextGeneration } from './useTextGeneration'
import { newWizardState } from './wizardState'

const ask = vi.fn(() => new Promise(() => {}))
vi.stubGlobal('fetch', ask)
vi.stubGlobal('localStorage', { getItem: () => null })
vi.stubGlobal('navigator', { onLine: true })

function Texts({ texts, drawn }: { texts: AdTexts; drawn: (() => void)[] }) {
  drawn.push(useTextGeneration({ ...newWizardState, projectId: '1', texts }, vi.fn(), vi.fn()).generate)
  return null
}

/** How often the server was asked. */
function writeAnew(texts: AdTexts, isAccepted: boolean) {
  ask.mockClear()
  vi.stubGlobal('confirm', () => isAccepted)
  const drawn: (() => void)[] = []
  renderToString(createElement(Texts, { texts, drawn }))
  drawn[0]?.()
  return ask.mock.calls.length
}

test('new texts take the place of those that somebody has written only if he says so', () => {
  const own = { ...EMPTY_AD_TEXTS, primary: ['Тепло всю зиму'] }
  expect([writeAnew(EMPTY_AD_TEXTS, false), writeAnew(own, false), writeAnew(own, true)]).toEqual([1, 0, 1])
})
