/*
 * Lets the user choose the creatives of a campaign from tiles grouped by product, or upload new
 * ones. The choice is the id list sel in the wizard's state: a click on a tile toggles an id, and
 * a finished upload adds its ids by itself. The tiles come from the wizard's creatives read.
 */
import { Check, Upload } from 'lucide-react'
import { toggled } from '@/core/collections'
import { Button } from '@/ui_kit/Button'
import type { CreativeRecord } from '../creative'
import { CreativeMedia } from '../creatives/CreativeMedia'
import { useCreativeUpload } from '../creatives/useCreativeUpload'
import { Figure, Group, ReadState, Tile } from '../hub/parts'
import type { Toast } from '../hub/tabs'
import type { Wizard } from './useCampaignWizard'

/**
 * The position is the group number that groupOf returns, so the order must change in both places
 * together.
 */
const GROUPS = ['Для цього товару', 'Без товару', 'Інших товарів']

export function CreativesStep({ wizard, toast }: { wizard: Wizard; toast: Toast }) {
  const {
    creatives,
    sel,
    state: { projectId },
  } = wizard
  // An upload takes time, so the result is merged into the state as it is when the upload ends,
  // not as it was at the start. With 4 chosen and 7 and 8 uploaded, sel becomes 4, 7, 8, and the
  // Set prevents repeats. If another product was chosen meanwhile, the state is returned
  // untouched.
  const upload = useCreativeUpload(toast, projectId, (created) =>
    wizard.setState((known) =>
      known.projectId === projectId
        ? { ...known, sel: [...new Set([...known.sel, ...created.map(({ id }) => id)])] }
        : known,
    ),
  )
  // The id is turned into a string because the wizard keeps projectId as one, and a strict
  // comparison with a number would never match.
  const groupOf = ({ project_id }: CreativeRecord) => (String(project_id) === projectId ? 0 : project_id ? 2 : 1)

  function tile(creative: CreativeRecord) {
    const { id, code_str, kind, title } = creative
    return (
      <Tile key={id} isChosen={sel.includes(id)} onClick={() => wizard.update({ sel: toggled(sel, id) })}>
        <CreativeMedia creative={creative} />
        {sel.includes(id) && (
          <span className="ah-mark" data-done>
            <Check size={15} />
          </span>
        )}
        <b>
          №{code_str} <small>{kind === 'video' ? 'відео' : 'фото'}</small>
        </b>
        <small>{title}</small>
      </Tile>
    )
  }

  return (
    <>
      <div className="ah-spread">
        <span className="ah-label">Обрано {sel.length} · натисніть, щоб додати або прибрати</span>
        <Button size="lg" icon={Upload} isBusy={upload.busy} onClick={upload.choose}>
          Завантажити нові
        </Button>
      </div>
      {upload.view}
      <ReadState read={creatives} />
      {creatives.data?.items.length === 0 && (
        <Figure note="Завантажте відео або фото товару — кнопка вище. Генерація роликів — наступний етап.">
          Ще немає жодного креативу
        </Figure>
      )}
      {GROUPS.map((label, group) => {
        // Falls back to an empty list before the data arrives, and a group without creatives gets
        // no heading.
        const own = creatives.data?.items.filter((creative) => groupOf(creative) === group) ?? []
        return (
          own.length > 0 && (
            <Group key={label} label={label}>
              <div className="ah-tiles">{own.map(tile)}</div>
            </Group>
          )
        )
      })}
    </>
  )
}
