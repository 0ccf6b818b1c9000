/*
 * Lets the user choose one photo of the landing, or several in order, and upload a new one that is
 * chosen as soon as it has its place. What is stored are places in `photos`, not addresses. A
 * click on a photo either adds it or drops it, and the parent holds the result.
 */
import { Check, Plus } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { asList } from '../landingConfig'
import { FileButton, PhotoThumb, ThumbBadge } from './EditorControls'

interface Props {
  photos: readonly string[]
  /**
   * A list of places with `multi`, otherwise a single place, or null for none.
   */
  value: unknown
  multi?: boolean
  max?: number
  onChange: (value: unknown) => void
  /** Uploads a photo into the landing and gives its place. */
  addPhoto: (file: File) => Promise<number>
}

export function PhotoIndexPicker({ photos, value, multi, max = Infinity, onChange, addPhoto }: Props) {
  const { write, isBusy, error } = useWrite({ otherwise: 'Помилка' })
  const chosen = multi ? asList(value) : [value]

  function choose(place: number) {
    if (!multi) onChange(place)
    else if (!chosen.includes(place) && chosen.length < max) onChange([...chosen, place])
  }
  const drop = (place: number) => onChange(multi ? chosen.filter((one) => one !== place) : null)

  // An upload ends later: the content of that moment must be changed, or what was typed meanwhile is lost.
  const chooseNow = useRef<typeof choose>(undefined)
  // Having no dependency list, this runs after every render, so the ref holds the `choose` of the
  // latest value. The cleanup empties it on unmount, and an upload that ends later then chooses
  // nothing.
  useEffect(() => {
    chooseNow.current = choose
    return () => {
      chooseNow.current = undefined
    }
  })
  async function upload(file: File) {
    const place = await addPhoto(file)
    chooseNow.current?.(place)
  }

  return (
    <>
      <div className="le-picker">
        {photos.map((address, place) => {
          // Counted from 1, with 0 for a photo not chosen: when `chosen` is [4, 0], photo 0 has
          // turn 2.
          const turn = chosen.indexOf(place) + 1
          return (
            <button
              key={address}
              type="button"
              aria-label={`Фото ${place + 1}`}
              aria-pressed={turn > 0}
              onClick={() => (turn ? drop(place) : choose(place))}
            >
              <PhotoThumb src={address}>
                {turn > 0 && <ThumbBadge on>{multi ? turn : <Check size={12} />}</ThumbBadge>}
              </PhotoThumb>
            </button>
          )
        })}
        <FileButton
          title="Завантажити своє фото"
          icon={Plus}
          accept="image/*"
          isBusy={isBusy}
          onFile={(file) => write(() => upload(file))}
        >
          Своє
        </FileButton>
      </div>
      {error && (
        <p role="alert" data-ink="bad">
          {error}
        </p>
      )}
    </>
  )
}
