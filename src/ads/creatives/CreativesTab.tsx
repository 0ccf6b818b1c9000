/*
 * Lays out the creative library: generators on top, then the filters with the upload button, then
 * the tiles. Product, kind and archive together decide what useCreatives asks the server for. The
 * product does double duty, since the generators start from it and uploaded files are attached to
 * it. Editing and the lightbox have their own state here, so at most one card is a form and at
 * most one creative is open large.
 */
import { Plus, Upload, X } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { Button } from '@/ui_kit/Button'
import { ErrorNote, Note } from '../AdsControls'
import { creativesCount } from '../adsFormat'
import type { CreativeRecord } from '../creative'
import { useCreatives } from '../creativeData'
import { PosterGenerator } from '../generators/PosterGenerator'
import { QuickGenerator } from '../generators/QuickGenerator'
import { Cover } from '../hub/Cover'
import { Figure, ReadState, Switch, Tick } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { MotionVideoPanel } from '../motion/MotionVideoPanel'
import { useAdProjects } from '../projectData'
import { CreativeCard } from './CreativeCard'
import { ProjectSelect } from './ProjectSelect'
import { useCreativeUpload } from './useCreativeUpload'
import './creatives.css'

/**
 * The empty key stands for no filter by kind and is also the starting value below.
 */
const KINDS = [
  ['', 'Усі'],
  ['video', 'Відео'],
  ['image', 'Фото'],
] as const
const FORMATS =
  'відео MP4/MOV/WEBM до 95 МБ (9:16 для Reels і Stories), фото JPEG/PNG до 8 МБ (4:5 або 1:1 для стрічки)'

/**
 * Closes on a click on the cover itself. Clicks on the film or picture bubble up with another
 * target and are ignored, so the player's controls can be used.
 */
const Lightbox = ({ creative, onClose }: { creative: CreativeRecord; onClose: () => void }) => (
  <Cover
    className="ah-lightbox"
    aria-label={`№${creative.code_str}`}
    onClose={onClose}
    onClick={({ target, currentTarget }) => target === currentTarget && onClose()}
  >
    {creative.kind === 'video' ? (
      // biome-ignore lint/a11y/useMediaCaption: a seller's film comes without captions
      <video src={safeHref(creative.url)} controls autoPlay playsInline />
    ) : (
      <img src={safeHref(creative.url)} alt={creative.title} />
    )}
    <Button size="lg" icon={X} aria-label="Закрити" onClick={onClose} />
  </Cover>
)

export default function CreativesTab({ toast }: TabProps) {
  // Empty means all products, as in the first option of the select.
  const [project, setProject] = useState('')
  const [kind, setKind] = useState('')
  // The archive view hides the generators and the tile for adding files; the upload button beside
  // the filters stays.
  const [isArchive, setArchive] = useState(false)
  // A card that closes clears this only if the id is still its own. If card 7 finishes saving
  // after card 9 has been opened for editing, 9 stays open.
  const [editedId, setEditedId] = useState<number | null>(null)
  // Holds the record and not its id, so the lightbox stays open even when a refresh or another
  // filter takes the creative out of the list.
  const [opened, setOpened] = useState<CreativeRecord | null>(null)
  const projectsRead = useAdProjects()
  const read = useCreatives({ isArchive, project, kind })
  const upload = useCreativeUpload(toast, project)
  const projects = projectsRead.data?.items ?? []
  // Stays undefined until the list has come, unlike projects. The hint, the adding tile and the
  // notice of an empty archive need to tell a list not yet read from one with nothing in it.
  const creatives = read.data?.items
  // All three generators take the same props, with the filter's product as their starting choice.
  const generator = { projects, preselected: project, toast }

  // While the read is stale the tiles remain in sight but inert, so that no click lands on a card
  // that is about to be replaced. The count and the notice of an empty archive are held back for
  // the same time, as they would describe the former filters.
  return (
    <>
      <Note label="[ КРЕАТИВИ ]">
        Згенеруйте картинки й ролик з товару або завантажте свої відео і фото — кожен креатив отримає номер №NN, по
        ньому CRM порахує замовлення.
      </Note>
      <ErrorNote error={projectsRead.error} onRetry={projectsRead.mutate} />
      {!isArchive && (
        <>
          <div className="ah-generators">
            <QuickGenerator {...generator} />
            <PosterGenerator {...generator} />
          </div>
          <MotionVideoPanel {...generator} />
        </>
      )}
      <div className="ah-spread">
        <div className="ah-row">
          <span className="ah-inline">
            Товар <ProjectSelect projects={projects} none="усі" value={project} onChange={setProject} />
          </span>
          <Switch label="Тип" options={KINDS} value={kind} onChange={setKind} />
          <Tick checked={isArchive} onChange={setArchive}>
            Архів
          </Tick>
        </div>
        <Button size="lg" kind="primary" icon={Upload} isBusy={upload.busy} onClick={upload.choose}>
          Додати свій файл
        </Button>
      </div>
      {upload.view}
      {creatives && (
        <p className="ah-hint">
          {dotted(
            !read.isStale && creativesCount(creatives.length) + (isArchive ? ' в архіві' : ''),
            FORMATS,
            !project && 'оберіть товар, щоб нові файли одразу привʼязались до нього',
          )}
        </p>
      )}
      <ReadState read={read} />
      <div className="ah-tiles ah-library" inert={read.isStale}>
        {creatives?.map((creative) => (
          <CreativeCard
            key={creative.id}
            {...{ creative, projects, toast }}
            isEdited={creative.id === editedId}
            onEdit={(isEdited) => setEditedId((id) => (isEdited ? creative.id : id === creative.id ? null : id))}
            onOpen={() => setOpened(creative)}
          />
        ))}
        {creatives && !isArchive && (
          <div className="ah-creative">
            <button type="button" onClick={upload.choose}>
              <Plus size={28} aria-hidden="true" />
              <b>Відео або фото</b>
              <small>з телефону чи компʼютера</small>
            </button>
            <Figure note="Можна кілька файлів одразу">Новий креатив</Figure>
          </div>
        )}
      </div>
      {isArchive && !read.isStale && creatives?.length === 0 && <p className="ah-hint">В архіві порожньо.</p>}
      {opened && <Lightbox creative={opened} onClose={() => setOpened(null)} />}
    </>
  )
}
