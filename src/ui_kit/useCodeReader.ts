import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { loadCodeDetector } from './codeDetector'

/** A code that stays in front of the camera counts once in this time. */
const REPEAT_MS = 1_200

interface Camera {
  stream: MediaStream
  makeDetector: Awaited<ReturnType<typeof loadCodeDetector>>
}
interface Options {
  /** `isHeld`: it may lie before the camera still, and come again. */
  onCode: (code: string, isHeld: boolean) => void
  /** `unsupported`: nothing here can read codes; `refused`: the camera cannot be had. */
  onProblem: (problem: 'unsupported' | 'refused') => void
  /** Rest between two looks of the camera. */
  pauseMs?: number
}

/**
 * Codes of goods, from the camera or from a scanner that types: give `read` what was typed, and `video` to a
 * `<video muted playsInline>` that is on the page while `isOn`. The camera is let go of on every way out.
 */
export function useCodeReader({ onCode, onProblem, pauseMs = 350 }: Options) {
  const [camera, setCamera] = useState<Camera | null>(null)
  const video = useRef<HTMLVideoElement>(null)
  const latest = useRef({ onCode, onProblem })
  latest.current = { onCode, onProblem }
  /** Counts the wishes: an older one that is still being fulfilled gives its camera back. */
  const wish = useRef(0)

  /** Each press of a scanner is one more piece, also of equal goods that are scanned one right after the other. */
  function read(text: string) {
    const code = text.trim()
    if (code) latest.current.onCode(code, false)
  }

  async function start() {
    const own = ++wish.current
    const isWanted = () => wish.current === own
    const makeDetector = await loadCodeDetector().catch(() => null)
    if (!isWanted()) return
    if (!makeDetector) return latest.current.onProblem('unsupported')
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
      if (isWanted()) setCamera({ stream, makeDetector })
      else release(stream)
    } catch {
      if (isWanted()) latest.current.onProblem('refused')
    }
  }
  function stop() {
    wish.current++
    setCamera(null)
  }
  useEffect(
    () => () => {
      wish.current++
    },
    [],
  )

  /** A call, or another application, takes the camera away or halts its picture. */
  const takeUpAgain = useEffectEvent(() => {
    if (document.hidden || !camera) return
    if (camera.stream.getTracks().some(({ readyState }) => readyState === 'ended')) void start()
    else video.current?.play().catch(() => {})
  })
  useEffect(() => {
    const handleReturn = () => takeUpAgain()
    document.addEventListener('visibilitychange', handleReturn)
    return () => document.removeEventListener('visibilitychange', handleReturn)
  }, [])

  useEffect(() => {
    if (!camera) return
    let timer: ReturnType<typeof setTimeout>
    let isOver = false
    async function watch({ stream, makeDetector }: Camera, picture: HTMLVideoElement) {
      picture.srcObject = stream
      await picture.play()
      const detector = makeDetector()
      let last = { code: '', at: 0 }
      async function look() {
        const [found] = await detector.detect(picture).catch(() => [])
        if (isOver) return
        const code = found?.rawValue.trim()
        const at = performance.now()
        if (code && (code !== last.code || at - last.at >= REPEAT_MS)) {
          last = { code, at }
          latest.current.onCode(code, true)
        }
        timer = setTimeout(look, pauseMs)
      }
      void look()
    }
    if (video.current)
      watch(camera, video.current).catch(() => {
        if (isOver) return
        setCamera(null)
        latest.current.onProblem('refused')
      })
    return () => {
      isOver = true
      clearTimeout(timer)
      release(camera.stream)
    }
  }, [camera, pauseMs])

  return { read, video, isOn: camera !== null, start, stop }
}

function release(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}
