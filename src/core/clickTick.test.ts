import { beforeEach, expect, test, vi } from 'vitest'

const made = vi.fn()
const started = vi.fn()
class PlayedContext {
  state = 'running'
  sampleRate = 1000
  constructor() {
    made()
  }
  createBuffer = () => ({ sampleRate: this.sampleRate, getChannelData: () => [] })
  createGain = () => ({ gain: {}, connect: () => {} })
  createBufferSource = () => ({ connect: (next: object) => next, start: started })
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.resetModules()
  vi.useFakeTimers()
  vi.stubGlobal('AudioContext', PlayedContext)
  vi.stubGlobal('window', new EventTarget())
})

test('a press is answered before the sound wakes, which happens once', async () => {
  const { playClickTick } = await import('./clickTick')
  const { wakeSoundOnPress } = await import('./soundContext')
  wakeSoundOnPress()
  playClickTick()
  vi.advanceTimersByTime(1000)
  expect(made, 'before any press').not.toHaveBeenCalled()
  window.dispatchEvent(new Event('keydown'))
  window.dispatchEvent(new Event('pointerdown'))
  expect(made).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(made).toHaveBeenCalledOnce()
})

test('the first press itself can click', async () => {
  const { playClickTick } = await import('./clickTick')
  const { wakeSoundOnPress } = await import('./soundContext')
  wakeSoundOnPress()
  window.dispatchEvent(new Event('pointerdown'))
  playClickTick()
  expect(started).toHaveBeenCalledOnce()
})
