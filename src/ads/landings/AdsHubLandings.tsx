/*
 * Shows the hub's table of landings, with a status filter, a count and buttons to edit or open
 * each one. Projects come from one query and template names from another, and projects without a
 * landing are left out. `landingStatus` is the one source for the status pill, the filter and
 * whether a landing can be opened. Editing and starting a new landing are handed to the parent
 * through `onOpenProject` and `go`.
 */
import { ExternalLink, Pencil, Plus } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { SITE_HOST } from '@/core/ownPages'
import { safeHref } from '@/core/safeLink'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { Pill } from '../AdsControls'
import { type AdProjectRecord, landingStatus } from '../adProject'
import { adsFormatUah } from '../adsFormat'
import { type Column, HubTable } from '../hub/HubTable'
import { Figure, ProductNameCell, ReadState, Switch } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { useAdProjects, useLandingTemplates } from '../projectData'

/**
 * Apart from 'all', which the filter treats as no filter, the keys must equal those that
 * `landingStatus` returns, or a choice would match no rows.
 */
const STATUSES = [
  ['all', 'Усі'],
  ['pub', 'Опубліковано'],
  ['draft', 'Чернетки'],
  ['off', 'Вимкнено'],
] as const
/**
 * Stands for a seller with no landings at all; a filter that matches none of the existing ones has
 * a text of its own.
 */
const NO_LANDINGS = 'Ще немає лендингів. Оберіть товар у вкладці «Товари» і натисніть «Створити рекламу».'

function OpenLanding({ project }: { project: AdProjectRecord }) {
  const { key } = landingStatus(project)
  // The button stays in its place but disabled, and its title tells what is in the way: switched
  // off, or not published yet.
  if (key !== 'pub')
    return (
      <Button
        icon={ExternalLink}
        disabled
        title={key === 'off' ? 'Лендинг вимкнено' : 'Спершу опублікуйте в редакторі'}
      >
        Відкрити
      </Button>
    )
  // `noopener` keeps the opened page from reaching this window.
  return (
    <ButtonLink
      icon={ExternalLink}
      href={safeHref(project.landing?.preview_url)}
      target="_blank"
      rel="noopener noreferrer"
    >
      Відкрити
    </ButtonLink>
  )
}

export default function AdsHubLandings({ go, onOpenProject }: TabProps) {
  // Filters the rows alone; the count above the table still covers all landings.
  const [status, setStatus] = useState('all')
  const read = useAdProjects(true)
  const templates = useLandingTemplates().data?.items
  // Undefined until the projects are read, which keeps the count and the table, with its empty
  // text, off the page while loading.
  const projects = read.data?.items.filter(({ landing }) => landing)

  const columns: Column<AdProjectRecord>[] = [
    {
      label: 'Товар',
      kind: 'name',
      // The test is against null, not falsiness, so a price of 0 is still formatted.
      cell: ({ product: { image, name, sku, price } }) => (
        <ProductNameCell img={image} title={name} sub={dotted(sku, price !== null && adsFormatUah(price))} />
      ),
    },
    {
      label: 'Шаблон',
      // The template's bare key stands in while the templates load, or when none has that key.
      cell: ({ landing }) => templates?.find(({ key }) => key === landing?.template)?.name ?? landing?.template,
    },
    {
      label: 'Статус',
      cell: (project) => <Pill tone={landingStatus(project).tone}>{landingStatus(project).label}</Pill>,
    },
    {
      label: 'Адреса',
      kind: 'wide',
      cell: ({ landing }) => (
        <Figure ink="dim" note="попередній перегляд" title="Власний домен — скоро">
          {SITE_HOST}/lp/{landing?.slug}
        </Figure>
      ),
    },
    { label: 'Замовл.', cell: ({ orders }) => orders || <span data-ink="dim">—</span> },
    {
      label: 'Конверсія',
      // No figure is read here: the dash is fixed, and its title says that views aren't counted
      // yet.
      cell: () => (
        <span data-ink="dim" title="Зʼявиться разом з лічильником переглядів">
          —
        </span>
      ),
    },
    {
      label: '',
      kind: 'actions',
      cell: (project) => (
        <div className="ah-row">
          <Button icon={Pencil} onClick={() => onOpenProject(project)}>
            Редагувати
          </Button>
          <OpenLanding project={project} />
        </div>
      ),
    },
  ]

  return (
    <>
      <div className="ah-spread">
        <Switch label="Статус" options={STATUSES} value={status} onChange={setStatus} />
        <Button size="lg" kind="primary" icon={Plus} onClick={() => go('products')}>
          Новий лендинг
        </Button>
      </div>
      {projects && <p className="ah-label">{projects.length} лендингів · замовлення за весь час</p>}
      <ReadState read={read} />
      {projects && (
        <HubTable
          columns={columns}
          rows={projects.filter((project) => status === 'all' || landingStatus(project).key === status)}
          keyOf={({ id }) => id}
          empty={projects.length > 0 ? 'Немає лендингів з таким статусом' : NO_LANDINGS}
        />
      )}
      <p className="ah-hint">
        Поки власний домен не підключено, лендинг відкривається як попередній перегляд з банером — для реклами в Meta
        він не підходить.
      </p>
    </>
  )
}
