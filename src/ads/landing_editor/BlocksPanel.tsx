/*
 * Manages the sections of a landing: either the list of rows with the menu for adding, or the
 * editor of the one section whose id is openId. Edits from both views end in update, which
 * receives a function from the current config to the next one. The open section is looked up by id
 * on each render, so its editor shows the latest data and gives way to the list when that id is
 * gone.
 */
import { uploadProductPhotos } from '@/catalogue/catalogueData'
import { askFirst } from '@/core/askFirst'
import { useDragOrder } from '@/ui_kit/useDragOrder'
import type { ModerationIssue } from '../adProject'
import {
  type LandingConfig,
  type LandingSection,
  type LandingState,
  type LandingTemplateSchema,
  MOST_PHOTOS,
  MOST_SECTIONS,
  newSectionId,
} from '../landingConfig'
import { AddBlockMenu } from './AddBlockMenu'
import { BlockEditor } from './BlockEditor'
import { BlockRow } from './BlockRow'
import type { UpdateConfig } from './LandingSession'
import { issueFlag, moveItem, sectionName, withSection } from './landingBlocks'

interface Props {
  cfg: LandingConfig
  schema: LandingTemplateSchema | undefined
  product: LandingState['product']
  update: UpdateConfig
  openId: string | null
  setOpenId: (id: string | null) => void
  isMobile: boolean
  issues: readonly ModerationIssue[]
}

export function BlocksPanel({ cfg, schema, product, update, openId, setOpenId, isMobile, issues }: Props) {
  const { sections = [], photos = [] } = cfg
  const issuesOf = ({ id }: LandingSection) => issues.filter(({ section_id }) => section_id === id)
  // The next list is made from the config that update supplies, not from the sections of this
  // render. That matters for callers that wait first, such as a deletion that is confirmed after
  // other edits.
  const change = (next: (sections: LandingSection[]) => LandingSection[]) =>
    update((config) => ({ ...config, sections: next(config.sections ?? []) }))
  // Matches by id, so a section that has been moved in the meantime is still replaced in its new
  // place, and one that was deleted does not come back.
  const replace = (changed: LandingSection) =>
    change((all) => all.map((one) => (one.id === changed.id ? changed : one)))
  // The hook reports ids in their new order, and the sections are sorted to match. For a, b, c and
  // the ids c, a, b the ranks are 1, 2, 0, which gives c, a, b.
  const drag = useDragOrder(
    sections.map(({ id }) => id),
    (ids) => change((all) => all.toSorted((one, other) => ids.indexOf(one.id) - ids.indexOf(other.id))),
  )

  // Uploads one file and returns its index in the landing's photos, for the form that asked for
  // it. An address already in the list is not added again; its existing index is returned.
  async function addPhoto(file: File) {
    const [address = ''] = await uploadProductPhotos([file])
    const limit = schema?.max_photos ?? MOST_PHOTOS
    // Set inside the callback and read straight after update, so update has to run that callback
    // before it returns. With a limit of 10 and 10 photos known, a new address leaves the list as
    // it was, place stays -1 and the error below is thrown.
    let place = -1
    update((config) => {
      const known = config.photos ?? []
      const next = known.includes(address) || known.length >= limit ? known : [...known, address]
      place = next.indexOf(address)
      return next === known ? config : { ...config, photos: next }
    })
    if (place < 0) throw new Error(`Не більше ${limit} фото — приберіть зайве у вкладці «Фото»`)
    return place
  }

  // The copy goes right after its source: a section at place 2 is copied to place 3. A deep clone
  // keeps later edits of nested content apart, and a new id is needed because rows, edits and
  // issues are matched by id. At the limit of sections nothing happens.
  function duplicate(section: LandingSection, place: number) {
    if (sections.length >= (schema?.max_sections ?? MOST_SECTIONS)) return
    change((all) => all.toSpliced(place + 1, 0, { ...structuredClone(section), id: newSectionId(section.type) }))
  }

  async function askToDelete({ id, type }: LandingSection) {
    const question = {
      title: 'Видалити блок?',
      text: `Блок «${sectionName(type, schema)}» зникне зі сторінки разом з текстами. Можна просто приховати його (іконка ока).`,
      verb: 'Видалити',
      isDanger: true,
    }
    if (await askFirst(question)) change((all) => all.filter((one) => one.id !== id))
  }

  // The section is added before its id is opened, since the lookup below finds only sections that
  // are in the config.
  function handleAdd(section: LandingSection) {
    change((all) => withSection(all, section))
    setOpenId(section.id)
  }

  const open = sections.find(({ id }) => id === openId)
  // The key remounts the editor when another section is opened, so state inside its form does not
  // carry over.
  if (open)
    return (
      <BlockEditor
        key={open.id}
        section={open}
        schema={schema}
        product={product}
        photos={photos}
        addPhoto={addPhoto}
        issues={issuesOf(open)}
        onChange={replace}
        onBack={() => setOpenId(null)}
      />
    )
  return (
    <>
      <ul className="le-list" ref={drag.list} aria-label="Блоки сторінки">
        {sections.map((section, place) => (
          <BlockRow
            key={section.id}
            section={section}
            spec={schema?.section_types[section.type]}
            isFirst={place === 0}
            isLast={place === sections.length - 1}
            flag={issueFlag(issuesOf(section))}
            isDragged={drag.dragged === section.id}
            onGrab={isMobile ? undefined : (event) => drag.handlePress(section.id, event)}
            onOpen={() => setOpenId(section.id)}
            onToggle={() => replace({ ...section, enabled: !section.enabled })}
            onMove={(step) => change((all) => moveItem(all, place, place + step))}
            onDup={() => duplicate(section, place)}
            onDel={() => askToDelete(section)}
          />
        ))}
      </ul>
      <p className="ah-hint">Підвал з реквізитами і кнопка «Замовити» внизу екрана телефону — завжди на сторінці.</p>
      <AddBlockMenu sections={sections} schema={schema} onAdd={handleAdd} />
    </>
  )
}
