import { Camera, Square } from 'lucide-react'
import type { useCodeReader } from './useCodeReader'
import './CameraView.css'

type Reader = ReturnType<typeof useCodeReader>

export const CameraButton = ({ reader: { isOn, start, stop } }: { reader: Reader }) => (
  <button type="button" className="kx-btn kx-scan-toggle" aria-pressed={isOn} onClick={isOn ? stop : start}>
    {isOn ? <Square size={14} aria-hidden="true" /> : <Camera size={14} aria-hidden="true" />}
    {isOn ? 'Стоп' : 'Камера'}
  </button>
)

/** What the camera sees, with a line to aim by. */
export const CameraView = ({ reader: { isOn, video } }: { reader: Reader }) =>
  isOn && (
    <div className="kx-scan-camera">
      <video ref={video} muted playsInline />
    </div>
  )
