import { useEffect, useEffectEvent, useState } from 'react'
import { useCodeReader } from '@/ui_kit/useCodeReader'

interface Props {
  onCode: (code: string) => void
  pauseMs: number
  refusedText: string
}

/** The rear camera, which runs and reads codes for as long as this is on the page. */
export function CameraPicture({ onCode, pauseMs, refusedText }: Props) {
  const [problem, setProblem] = useState<'unsupported' | 'refused' | null>(null)
  const reader = useCodeReader({ onCode, onProblem: setProblem, pauseMs })
  const start = useEffectEvent(reader.start)
  useEffect(() => void start(), [])

  if (problem)
    return (
      <p className="pw-camera" role="alert">
        {problem === 'refused' ? refusedText : 'Камера не підтримується на цьому пристрої'}
      </p>
    )
  return (
    <div className="pw-camera">{reader.isOn ? <video ref={reader.video} muted playsInline /> : 'Вмикаю камеру…'}</div>
  )
}
