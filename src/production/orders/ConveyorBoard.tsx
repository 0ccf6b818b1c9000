/*
 * Shows production orders as a board with a column for each stage, and moves an order between them
 * by drag or by button. Both ways end in move(), which saves the stage through useChoices; the
 * columns are drawn from that pending choice laid over the loaded board, so a card changes column
 * before the board data does. Opening and creating orders is left to useOrderDialogs, whose dialog
 * is rendered last.
 */
import { Plus, Settings2 } from 'lucide-react'
import { useState } from 'react'
import { useChoices } from '@/core/api/useChoices'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { Toolbar } from '@/ui_kit/Screen'
import { useColumnDrag } from '@/ui_kit/useColumnDrag'
import { placeOrder, stageKey, useBoard } from '../productionData'
import type { BoardStage } from '../records'
import { ConveyorColumn } from './ConveyorColumn'
import { StagesEditor } from './StagesEditor'
import { useOrderDialogs } from './useOrderDialogs'
import './orders.css'

export function ConveyorBoard() {
  const isMobile = useIsMobile()
  const board = useBoard()
  const [isEditing, setEditing] = useState(false)
  const { openOrder, openNew, dialog } = useOrderDialogs()
  const { shown, choose } = useChoices({ notice: 'Замовлення не переміщено' })

  // Called with an order id and the id of the target stage, by the drag hook as well as by the
  // column's button.
  async function move(id: number, to: number) {
    // Being made books nothing yet: the order's own dialog does that.
    if (board.data?.stages.some((stage) => stage.id === to && stage.is_final)) openOrder(id)
    // choose() gets the same key that placed() reads with, or the card would not follow the
    // choice. When it resolves to something falsy, the board data is refreshed.
    if (!(await choose(stageKey(id), to, (stage_id) => placeOrder(id, { stage_id })))) void board.mutate()
  }
  /** Each order in the stage that was chosen last, also while that is saved. */
  function placed(stages: BoardStage[]): BoardStage[] {
    // Flattening comes first because an order may have to leave the stage it was loaded under:
    // order 7, loaded in stage 1 but shown as 3, is picked up by column 3 below.
    const orders = stages.flatMap((stage) =>
      stage.orders.map((order) => ({ order, stage: shown(stageKey(order.id), stage.id) })),
    )
    // Keeps the number and order of the stages, so a column's place also finds the next stage in
    // the loaded list. The last one finds none and gets no button.
    return stages.map((stage) => ({
      ...stage,
      orders: orders.filter((one) => one.stage === stage.id).map(({ order }) => order),
    }))
  }
  const drag = useColumnDrag(move)
  // Stays undefined until the board is loaded, which keeps the toolbar text empty; a loaded board
  // without orders does say 0.
  const count = board.data?.stages.reduce((sum, { orders }) => sum + orders.length, 0)

  return (
    <>
      <Toolbar className="prod-bar">
        <span className="prod-quiet">{count !== undefined && `${count} активних замовлень на конвеєрі`}</span>
        <Button icon={Settings2} onClick={() => setEditing(true)}>
          Етапи
        </Button>
        <Button icon={Plus} kind="primary" onClick={() => openNew()}>
          Замовлення
        </Button>
      </Toolbar>
      <Loaded read={board}>
        {({ stages }) => (
          <div className="prod-board">
            {placed(stages).map((stage, place) => (
              <ConveyorColumn
                key={stage.id}
                stage={stage}
                drag={isMobile ? undefined : drag}
                nextId={isMobile || NO_AUTO_KEYBOARD ? stages[place + 1]?.id : undefined}
                onMove={move}
                onOpen={openOrder}
              />
            ))}
          </div>
        )}
      </Loaded>
      {isEditing && <StagesEditor onClose={() => setEditing(false)} />}
      {dialog}
    </>
  )
}
