import { createElement, useState } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { type AdTexts, EMPTY_AD_TEXTS } from '../campaign'
import { useTextGeneration } from './useTextGeneration'
import { newWizardState } from './wizardState'

const ask = vi.fn(() => new Promise(() => {}))
vi.stubGlobal('fetch', ask)
vi.stubGlobal('localStorage', { getItem: () => null })
vi.stubGlobal('navigator', { onLine: true })

const OPENED = { ...EMPTY_AD_TEXTS, primary: ['Тепло всю зиму'] }
const TYPED = { ...EMPTY_AD_TEXTS, primary: ['Тепло й узимку'] }

interface Props {
  typed: AdTexts
  drawn: (() => void)[]
}
function Texts({ typed, drawn }: Props) {
  const [texts, setTexts] = useState<AdTexts>(OPENED)
  drawn.push(useTextGeneration({ ...newWizardState, projectId: '1', texts }, vi.fn(), vi.fn()).generate)
  if (texts !== typed) setTexts(typed)
  return null
}

/** How often the server was asked. */
function writeAnew(typed: AdTexts, isAccepted: boolean) {
  ask.mockClear()
  vi.stubGlobal('confirm', () => isAccepted)
  const drawn: Props['drawn'] = []
  renderToString(createElement(Texts, { typed, drawn }))
  drawn.at(-1)?.()
  return ask.mock.calls.length
}

test('new texts take the place of what somebody has typed only if he says so', () => {
  expect([writeAnew(OPENED, false), writeAnew(TYPED, false), writeAnew(TYPED, true)]).toEqual([1, 0, 1])
})
