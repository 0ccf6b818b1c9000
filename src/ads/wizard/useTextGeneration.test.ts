/*
 * Checks when a new generation asks the server at once and when it needs a yes first. A tiny
 * component is rendered to a string to get hold of `generate`; server rendering runs no effects,
 * so the automatic first generation adds no call to the count.
 */
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { EMPTY_AD_TEXTS } from '../campaign'
import { useTextGeneration } from './useTextGeneration'
import { type CampaignWizardState, newWizardState } from './wizardState'

/**
 * Never settles, so what follows a request does not run in these tests.
 */
const ask = vi.fn(() => new Promise(() => {}))
vi.stubGlobal('fetch', ask)
vi.stubGlobal('localStorage', { getItem: () => null })
vi.stubGlobal('navigator', { onLine: true })

const BY_AI = { ...EMPTY_AD_TEXTS, primary: ['Тепло всю зиму'] }
const TYPED = { ...EMPTY_AD_TEXTS, primary: ['Тепло й узимку'] }

type Texts = Pick<CampaignWizardState, 'texts' | 'written'>

let generate: () => void
function Wizard(texts: Texts) {
  generate = useTextGeneration({ ...newWizardState, projectId: '1', ...texts }, vi.fn(), vi.fn()).generate
  return null
}

/** How often the server was asked. */
function writeAnew(texts: Texts, isAccepted: boolean) {
  // The mock is shared by the cases, so calls from the one before must be cleared.
  ask.mockClear()
  vi.stubGlobal('confirm', () => isAccepted)
  renderToString(createElement(Wizard, texts))
  // Not awaited: the count is read straight after, so the request has to go out within this call.
  generate()
  return ask.mock.calls.length
}

test.each<[string, Texts, boolean, number]>([
  ['of the AI go', { texts: BY_AI, written: BY_AI }, false, 1],
  ['that somebody has typed stay', { texts: TYPED, written: BY_AI }, false, 0],
  ['that somebody has typed go if he says so', { texts: TYPED, written: BY_AI }, true, 1],
  ['that came with a draft may be typed, and stay', { texts: TYPED }, false, 0],
])('texts %s', (_, texts, isAccepted, times) => expect(writeAnew(texts, isAccepted)).toBe(times))
