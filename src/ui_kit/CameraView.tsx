/*
 * The switch and the picture of a code reader, whose state lives in the hook's result. Both need
 * the same `reader`: the button starts or stops it, and the video element, which exists only while
 * `isOn`, reaches it through the `video` ref.
 */
import { Camera, Square } from 'lucide-react'
import { Button } from './Button'
import type { useCodeReader } from './useCodeReader'
import './CameraView.css'

type Reader = ReturnType<typeof useCodeReader>

export const CameraButton = ({ reader: { isOn, start, stop } }: { reader: Reader }) => (
  <Button className="kx-scan-toggle" aria-pressed={isOn} onClick={isOn ? stop : start}>
    {isOn ? <Square size={14} aria-hidden="true" /> : <Camera size={14} aria-hidden="true" />}
    {isOn ? 'Стоп' : 'Камера'}
  </Button>
)

/** What the camera sees, with a line to aim by. */
export const CameraView = ({ reader: { isOn, video } }: { reader: Reader }) =>
  isOn && (
    <div className="kx-scan-camera">
      <video ref={video} muted playsInline />
    </div>
  )
