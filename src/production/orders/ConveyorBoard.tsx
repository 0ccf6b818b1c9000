import { Plus, Settings2 } from 'lucide-react'
import { useState } from 'react'
import { pluralUk } from '@/core/format'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { Toolbar } from '@/ui_kit/Screen'
import { useColumnDrag } from '@/ui_kit/useColumnDrag'
import { placeOrder, useBoard, useProductionWrite } from '../productionData'
import { ConveyorColumn } from './ConveyorColumn'
import { StagesEditor } from './StagesEditor'
import { useOrderDialogs } from './useOrderDialogs'
import './orders.css'

export function ConveyorBoard() {
  const isMobile = useIsMobile()
  const board = useBoard()
  const [isEditing, setEditing] = useState(false)
  const { openOrder, openNew, dialog } = useOrderDialogs()
  const { write } = useProductionWrite('Замовлення не переміщено')

  async function move(id: number, stage_id: number) {
    if (!(await write(() => placeOrder(id, { stage_id }), { key: `${id}:${stage_id}` }))) void board.mutate()
  }
  const drag = useColumnDrag(move)
  const count = board.data?.stages.reduce((sum, { orders }) => sum + orders.length, 0)

  return (
    <>
      <Toolbar className="prod-bar">
        <span className="prod-quiet">
          {count !== undefined &&
            `${count} ${pluralUk(count, 'активне замовлення', 'активні замовлення', 'активних замовлень')} на конвеєрі`}
        </span>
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
            {stages.map((stage, place) => (
              <ConveyorColumn
                key={stage.id}
                stage={stage}
                drag={isMobile ? undefined : drag}
                nextId={stages[place + 1]?.id}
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
