/*
 * Draws one stage of the board as a column: its name, its number of orders and a card for each. It
 * holds no state; a click on a card, a drag and the button for the next stage all report to the
 * board through props. The coloured dot is exported for the stage editor as well.
 */
import { ArrowRight, Check, User } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import type { ColumnDrag } from '@/ui_kit/useColumnDrag'
import type { BoardStage, ProductionStageRecord } from '../records'

/**
 * Only a missing colour (null or undefined) falls back to the grey variable.
 */
const colorOf = ({ color }: ProductionStageRecord) => color ?? 'var(--text-3)'

export const StageDot = ({ stage }: { stage: ProductionStageRecord }) => (
  <i className="prod-stage-dot" style={{ backgroundColor: colorOf(stage) }} />
)

interface Props {
  /**
   * Its orders are those to show now, including ones whose move is still being saved.
   */
  stage: BoardStage
  /** None on a phone. */
  drag?: ColumnDrag<number, number>
  /** Where nobody drags with a mouse, a button moves a card there. */
  nextId?: number
  /**
   * The drag does not come through here: its handlers arrive ready-made in drag.
   */
  onMove: (orderId: number, stageId: number) => void
  onOpen: (orderId: number) => void
}
/**
 * Without drag the spreads of columnProps and cardProps add nothing, so the same markup serves as
 * a plain list.
 */
export const ConveyorColumn = ({ stage, drag, nextId, onMove, onOpen }: Props) => (
  <section className="kx-card prod-column" aria-label={stage.name} {...drag?.columnProps(stage.id)}>
    <header>
      <StageDot stage={stage} />
      <b>{stage.name}</b>
      {stage.is_final && <Check size={14} aria-label="Фінальний етап" />}
      <span>{stage.orders.length}</span>
    </header>
    {stage.orders.length === 0 && <p className="prod-quiet">Порожньо</p>}
    <ul>
      {stage.orders.map(({ id, finished_sku, finished_name, qty, assignee_name }) => (
        // Firefox drags no button, so the frame around it is what is carried.
        <li key={id} style={{ borderLeftColor: colorOf(stage) }} {...drag?.cardProps(id)}>
          <button type="button" className="prod-job" onClick={() => onOpen(id)}>
            <span>
              <code>{finished_sku}</code> <b>×{qty}</b>
            </span>
            {finished_name && <span>{finished_name}</span>}
            <span className="prod-quiet">
              <User size={12} aria-hidden="true" /> {assignee_name ?? <i>без виконавця</i>}
            </span>
          </button>
          {nextId !== undefined && (
            <Button onClick={() => onMove(id, nextId)}>
              далі <ArrowRight size={12} aria-hidden="true" />
            </Button>
          )}
        </li>
      ))}
    </ul>
  </section>
)
