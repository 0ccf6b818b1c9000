import { Plus, Workflow } from 'lucide-react'
import { useState } from 'react'
import { useChoices } from '@/core/api/useChoices'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useIsMobile } from '@/core/useIsMobile'
import { useOpened } from '@/core/useOpened'
import { Button } from '@/ui_kit/Button'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { useColumnDrag } from '@/ui_kit/useColumnDrag'
import { dealSum, type PipelineStageRecord, stageColor } from './pipeline'
import { dealStageKey, moveDeal, usePipeline, usePipelines } from './pipelineData'
import { PipelineStageColumn } from './pipelines/PipelineStageColumn'
import { tint } from './tint'
import './crm.css'
import './pipelines/pipelines.css'

const newDealDialog = loadable(() => import('./pipelines/NewDealDialog'))
const dealCardDialog = loadable(() => import('./pipelines/DealCardDialog'))
const pipelineStageDialog = loadable(() => import('./pipelines/PipelineStageDialog'))

type Opened =
  { dialog: 'newDeal' } | { dialog: 'deal'; id: number } | { dialog: 'stage'; stage: PipelineStageRecord | null }

export default function PipelinesScreen() {
  const isMobile = useIsMobile()
  const [opened, setOpened] = useState<Opened | null>(null)
  const list = usePipelines()
  const pipelines = list.data?.items ?? []
  const [pipeline, choosePipeline] = useOpened(pipelines)
  const pipelineId = pipeline?.id
  const board = usePipeline(pipelineId)
  const stages = board.data?.stages ?? []

  const { choose } = useChoices({ notice: 'Угоду не переміщено' })
  const drag = useColumnDrag<number, PipelineStageRecord>((id, stage) => {
    if (pipelineId !== undefined)
      void choose(dealStageKey(id), stage.id, (to) => moveDeal(pipelineId, id, to, stage.cards.length + 1))
  })
  // A dialog tells of its closing late: by then the next one may be open.
  const close = () => setOpened((now) => (now === opened ? null : now))

  return (
    <Screen>
      <ScreenHeader title="Воронки" subtitle="Угоди на дошці: перетягуйте картки між стадіями.">
        <Button
          icon={Plus}
          kind="primary"
          className="deal-new"
          disabled={pipelineId === undefined}
          onClick={() => setOpened({ dialog: 'newDeal' })}
        >
          Нова угода
        </Button>
      </ScreenHeader>
      {pipelines.length > 1 && (
        <div className="crm-row">
          {pipelines.map(({ id, name }) => (
            <ChoiceChip key={id} isOn={id === pipelineId} onClick={() => choosePipeline(id)}>
              {name}
            </ChoiceChip>
          ))}
        </div>
      )}
      <Loaded
        read={list}
        isEmpty={({ items }) => !items?.length}
        empty={<EmptyState icon={Workflow} title="Воронок ще немає" />}
      >
        {() => (
          <Loaded read={board}>
            {() => (
              <>
                <StageTiles stages={stages.slice(0, isMobile ? 2 : 4)} />
                <div className="deal-board kx-scroll-thin">
                  {stages.map((stage) => (
                    <PipelineStageColumn
                      key={stage.id}
                      stage={stage}
                      drag={isMobile ? undefined : drag}
                      onOpenStage={() => setOpened({ dialog: 'stage', stage })}
                      onOpenCard={(id) => setOpened({ dialog: 'deal', id })}
                    />
                  ))}
                  <button
                    type="button"
                    className="deal-add-stage"
                    onClick={() => setOpened({ dialog: 'stage', stage: null })}
                  >
                    <Plus size={14} aria-hidden="true" />
                    Додати стадію
                  </button>
                </div>
              </>
            )}
          </Loaded>
        )}
      </Loaded>

      {opened?.dialog === 'deal' && pipelineId !== undefined && (
        <LazyPart part={dealCardDialog} pipelineId={pipelineId} cardId={opened.id} stages={stages} onClose={close} />
      )}
      {opened?.dialog === 'newDeal' && pipelineId !== undefined && (
        <LazyPart part={newDealDialog} pipelineId={pipelineId} stages={stages} onClose={close} />
      )}
      {opened?.dialog === 'stage' && pipelineId !== undefined && (
        <LazyPart
          part={pipelineStageDialog}
          stage={stages.find(({ id }) => id === opened.stage?.id) ?? opened.stage}
          pipelineId={pipelineId}
          allStages={stages}
          onClose={close}
        />
      )}
    </Screen>
  )
}

const StageTiles = ({ stages }: { stages: readonly PipelineStageRecord[] }) => (
  <div className="deal-tiles">
    {stages.map((stage) => (
      <div key={stage.id} className="kx-card deal-tile" style={tint(stageColor(stage))}>
        <span className="crm-caption deal-stage-name">{stage.name}</span>
        <p>
          <b>{stage.cards_count}</b> угод
        </p>
        {stage.cards_value_uah > 0 && <p>{dealSum(stage.cards_value_uah)}</p>}
      </div>
    ))}
  </div>
)
