import { expect, test, vi } from 'vitest'
import { chooseLast, chosenNow } from './useChoices'

vi.stubGlobal('window', {})

/** Answers one request after another, when the test says so. */
function slowServer() {
  const sent: number[] = []
  const answers: ((isTaken: boolean) => void)[] = []
  const save = (value: number) => {
    sent.push(value)
    return new Promise<void>((resolve, reject) => {
      answers.push((isTaken) => (isTaken ? resolve() : reject(new Error('Відмова'))))
    })
  }
  const answer = async (isTaken = true) => {
    answers.shift()?.(isTaken)
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { sent, save, answer }
}

test.each([
  ['the last choice is sent last, once the first is answered', [true, true], 42, []],
  ['a refused first choice does not matter any more', [false, true], 42, []],
  ['a refused last choice brings back what is stored, and is told once', [true, false], 7, ['Відмова']],
])('%s', async (name, answers, stored, told) => {
  const { sent, save, answer } = slowServer()
  const problems: string[] = []
  const choose = (value: number) =>
    chooseLast(name, value, save, (problem) => problems.push((problem as Error).message))
  choose(31)
  choose(36)
  const isStored = choose(42)
  expect(sent).toEqual([31])
  for (const isTaken of answers) {
    expect(chosenNow(name, 7)).toBe(42)
    await answer(isTaken)
  }
  expect(sent).toEqual([31, 42])
  expect(await isStored).toBe(answers.at(-1))
  expect(chosenNow(name, stored)).toBe(stored)
  expect(problems).toEqual(told)
})

test('back to the value that is on its way: nothing is sent twice', async () => {
  const { sent, save, answer } = slowServer()
  for (const value of [1, 0, 1]) chooseLast('switch', value, save, () => {})
  await answer()
  expect(sent).toEqual([1])
})

test('a refused last choice: the one that was stored before it shows', async () => {
  const { save, answer } = slowServer()
  const show = vi.fn(async () => {})
  for (const value of [31, 42]) chooseLast('shown', value, save, () => {}, show)
  await answer()
  expect(show).not.toHaveBeenCalled()
  await answer(false)
  expect(show).toHaveBeenCalledOnce()
})
