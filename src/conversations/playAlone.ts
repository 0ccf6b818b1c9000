import type { SyntheticEvent } from 'react'

/** For `onPlay`: whoever goes on to the next recording or voice message hears it alone. */
export function playAlone({ currentTarget }: SyntheticEvent<HTMLMediaElement>) {
  for (const other of document.querySelectorAll<HTMLMediaElement>('audio[controls], video[controls]'))
    if (other !== currentTarget) other.pause()
}
