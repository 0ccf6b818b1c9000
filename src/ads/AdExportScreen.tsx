/*
 * Shows the advertised products with two totals, and leads from there to creating a project or
 * editing its landing page. The list comes from useAdProjects, and two pieces of local state
 * decide whether the create dialog or the editor is open. A project that has just been created
 * goes from the dialog straight into the editor.
 */
import { Megaphone, Plus } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import type { AdProjectRecord } from './adProject'
import { LandingEditorHost } from './LandingEditorHost'
import { useAdProjects } from './projectData'
import { AdProjectRow } from './projects/AdProjectRow'
import { CreateAdDialog } from './projects/CreateAdDialog'
import './projects/projects.css'

export default function AdExportScreen() {
  const read = useAdProjects(true)
  const [isCreating, setCreating] = useState(false)
  // Null keeps the editor closed. Both a row's edit action and a newly created project set it.
  const [edited, setEdited] = useState<AdProjectRecord | null>(null)
  // Undefined until the list has been read, so the totals show a dash and not a false zero. An
  // empty list does give 0.
  const projects = read.data?.items

  // React applies both changes in one render, so the dialog gives way to the editor without the
  // bare list between them.
  function handleCreated(project: AdProjectRecord) {
    setCreating(false)
    setEdited(project)
  }

  // The dialog and the editor stand outside Loaded, so what they show does not hang on the state
  // of the list read.
  return (
    <Screen>
      <ScreenHeader
        title="Реклама товару"
        subtitle="Обираєш товар — отримуєш сторінку з формою замовлення. Замовлення з неї падають сюди з позначкою реклами."
      >
        <Button icon={Plus} size="lg" className="ad-create" onClick={() => setCreating(true)}>
          Створити рекламу
        </Button>
      </ScreenHeader>
      <div className="ad-totals">
        <KpiCard label="Товарів у рекламі" value={projects?.length ?? '—'} />
        <KpiCard
          label="Замовлень з лендингів"
          value={projects?.reduce((sum, { orders = 0 }) => sum + orders, 0) ?? '—'}
        />
      </div>
      <Loaded
        read={read}
        loadingText="Завантажую…"
        isEmpty={({ items }) => items.length === 0}
        empty={
          <EmptyState
            icon={Megaphone}
            title="Ще немає реклами"
            text="Натисни «Створити рекламу» і обери товар з фото."
          />
        }
      >
        {({ items }) => (
          <>
            {items.map((project) => (
              <AdProjectRow key={project.id} project={project} onEdit={setEdited} />
            ))}
            <p className="ad-facts">
              Зараз лендинг відкривається як попередній перегляд (з банером) — для реклами потрібен твій домен, його
              підключення зʼявиться наступним кроком.
            </p>
          </>
        )}
      </Loaded>
      {isCreating && <CreateAdDialog onClose={() => setCreating(false)} onCreated={handleCreated} />}
      <LandingEditorHost project={edited} onClose={() => setEdited(null)} />
    </Screen>
  )
}
