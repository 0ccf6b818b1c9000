/*
 * Checks that questions and files treat a refused request alike, with the network replaced by a
 * fixed 429 response.
 */
import { expect, test, vi } from 'vitest'
import { postFile, postQuestion } from './widget/assistantData'

const question = { question: 'Скільки?', history: [], page: 'orders' }
const file = new File(['x'], 'price.csv')

test.each([
  ['a question', () => postQuestion(question)],
  ['a file', () => postFile(file, question)],
])('what a refusal of %s says is the answer; one without words is a failure', async (_what, ask) => {
  // The request code gets these globals before its first call; storage answers null for any key.
  vi.stubGlobal('window', {})
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async () => Response.json({ text: 'На сьогодні досить' }, { status: 429 }))
  expect(await ask()).toMatchObject({ text: 'На сьогодні досить' })
  // Same status, empty body: only the missing text turns the answer into a rejection.
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 429 }))
  await expect(ask()).rejects.toThrow()
  vi.unstubAllGlobals()
})
