/*
 * Lets the seller order, remove and upload the photos of a landing, and tells for each where it is
 * used. The order of the list is meaningful: the first photo is the main one. Changes are passed
 * to setPhotos as functions of the list, so they apply to its state at that time. Upload errors
 * are turned into text and given to the parent, which shows them.
 */
import { ArrowDown, ArrowUp, Star, Trash2, Upload } from 'lucide-react'
import { uploadProductPhotos } from '@/catalogue/catalogueData'
import { useWrite } from '@/core/api/useWrite'
import { adsErrorText } from '../adsRequests'
import { type LandingConfig, type LandingTemplateSchema, MOST_PHOTOS } from '../landingConfig'
import { EditorIconButton, FileButton, HintNote, PhotoThumb, ThumbBadge } from './EditorControls'
import { moveItem } from './landingBlocks'
import { photoUsageTexts } from './landingPhotos'

interface Props {
  cfg: LandingConfig
  schema: LandingTemplateSchema | undefined
  /** From the list as it is by then: an upload takes its time. */
  setPhotos: (change: (photos: string[]) => string[]) => void
  setErr: (text: string) => void
}

export function LandingPhotosPanel({ cfg, schema, setPhotos, setErr }: Props) {
  const { write, isBusy } = useWrite()
  const { photos = [] } = cfg
  // The template's own limit takes precedence over the general one.
  const limit = schema?.max_photos ?? MOST_PHOTOS
  const isFull = photos.length >= limit
  // Matched to the photos by index: usage[place] belongs to photos[place], and an empty entry is
  // shown as unused.
  const usage = photoUsageTexts(cfg, schema)
  // Returns a click handler and moves nothing yet. move(3, 0) makes the fourth photo the main one,
  // while move(3, 2) lifts it by one.
  const move = (from: number, to: number) => () => setPhotos((all) => moveItem(all, from, to))

  async function upload(files: File[]) {
    try {
      // Only as many files are sent as there is room for: with a limit of 10 and 8 photos, the
      // first 2 of 5 chosen files are uploaded. The button is disabled when the list is full.
      const added = await uploadProductPhotos(files.slice(0, limit - photos.length))
      // The list may have grown during the upload, so it is cut to the limit again. Existing
      // photos stand first and are kept; the Set drops repeated addresses, which would also clash
      // as row keys.
      setPhotos((all) => [...new Set([...all, ...added])].slice(0, limit))
    } catch (problem) {
      // Caught here so that the failure reaches the seller as a note above the panel, with the
      // photos left as they were.
      setErr(adsErrorText(problem))
    }
  }

  // The last remaining photo cannot be removed, so this panel does not empty the list. Removal
  // goes by address, not by place, and so still hits the right photo if the order has changed.
  return (
    <>
      <HintNote>
        Перше фото — головне. Порядок тут — порядок у галереї. Фото товару підтягуються з усіх ваших маркетплейсів.
      </HintNote>
      <ul className="le-list" aria-label="Фото лендинга">
        {photos.map((address, place) => (
          <li key={address} className="le-row">
            <PhotoThumb src={address}>
              <ThumbBadge on={place === 0}>{place + 1}</ThumbBadge>
            </PhotoThumb>
            <span className="le-usage" data-ink={usage[place] ? undefined : 'dim'}>
              {usage[place] || 'не показується'}
            </span>
            {place > 0 && <EditorIconButton icon={Star} title="Зробити головним" onClick={move(place, 0)} />}
            <EditorIconButton icon={ArrowUp} title="Вище" disabled={place === 0} onClick={move(place, place - 1)} />
            <EditorIconButton
              icon={ArrowDown}
              title="Нижче"
              disabled={place === photos.length - 1}
              onClick={move(place, place + 1)}
            />
            <EditorIconButton
              icon={Trash2}
              title="Прибрати з лендинга"
              danger
              disabled={photos.length === 1}
              onClick={() => setPhotos((all) => all.filter((one) => one !== address))}
            />
          </li>
        ))}
      </ul>
      <FileButton
        icon={Upload}
        accept="image/jpeg,image/png,image/webp"
        isBusy={isBusy}
        disabled={isFull}
        onFiles={(files) => void write(() => upload(files))}
      >
        {isFull ? `Максимум ${limit} фото` : 'Завантажити фото'}
      </FileButton>
      <p className="ah-hint">Лише справжні фото товару. Фото «до/після» і чужі фото в рекламі заборонені.</p>
    </>
  )
}
