/*
 * Loads the recording of a call on demand and plays it beside the call. `play` stores each stage
 * under the call's id, and the button and the player read the same entry: loading disables the
 * button, a url puts the player in its place, and an error is shown while the button stays for
 * another try. The hook has to be called above the rows, because a player that is mounted again
 * takes its url and its unheard mark from there.
 */
import { Play } from 'lucide-react'
import { type SyntheticEvent, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { canSeePage } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { CallRecord } from './call'
import { NO_RECORDING_TEXT, readRecording } from './callsData'
import { playAlone } from './playAlone'
import './calls/callParts.css'

interface Recording {
  isLoading?: boolean
  url?: string
  /** It starts by itself, once: its row may go and come back. */
  isUnheard?: boolean
  error?: string
}

/** The recordings that were asked for. The list keeps them, so that a turn of its page loses none. */
export function useRecordings() {
  const [known, setKnown] = useState<Record<CallRecord['id'], Recording>>({})
  async function play(id: CallRecord['id']) {
    // Replaces the whole entry, so a new try drops the old error. The function form keeps what
    // other calls have stored while this one was loading.
    const set = (recording: Recording) => setKnown((all) => ({ ...all, [id]: recording }))
    set({ isLoading: true })
    await readRecording(id).then(
      (url) => set({ url, isUnheard: true }),
      (problem) => set({ error: errorText(problem, NO_RECORDING_TEXT) }),
    )
  }
  const markHeard = (id: CallRecord['id']) => setKnown((all) => ({ ...all, [id]: { ...all[id], isUnheard: false } }))
  return { of: (id: CallRecord['id']): Recording => known[id] ?? {}, play, markHeard }
}
export type Recordings = ReturnType<typeof useRecordings>

interface RecordingProps {
  call: Pick<CallRecord, 'id' | 'billsec'>
  recordings: Recordings
}
export function RecordingButton({ call, recordings }: RecordingProps) {
  const { url, isLoading } = recordings.of(call.id)
  // The button also goes once there is a url, as the player then stands for it; a failed load
  // leaves no url, so it can be pressed again.
  if (!call.billsec || url || !canSeePage('calls')) return null
  return (
    <Button
      className="call-button"
      title="Прослухати запис"
      disabled={isLoading}
      onClick={() => recordings.play(call.id)}
    >
      {isLoading ? <GradientSpinner size={12} /> : <Play size={12} />}
      Запис
    </Button>
  )
}
export function RecordingPlayer({ call, recordings }: RecordingProps) {
  const { url, isUnheard, error } = recordings.of(call.id)
  function handlePlay(event: SyntheticEvent<HTMLMediaElement>) {
    playAlone(event)
    // A start by autoplay comes through here too, so a player that is mounted again later waits
    // for a click.
    recordings.markHeard(call.id)
  }
  // biome-ignore lint/a11y/useMediaCaption: the analysis brings the transcript
  if (url) return <audio className="call-player" src={url} controls autoPlay={isUnheard} onPlay={handlePlay} />
  return error ? <small role="alert">{error}</small> : null
}
