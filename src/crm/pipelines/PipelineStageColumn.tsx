/*
 * Draws one stage of the board as a column: a head that opens the stage, then its cards in the
 * order given, or a note if there are none. It holds no state of its own. Clicks leave through the
 * two callbacks, and dragging comes in through drag, whose props are spread over the column and
 * over the frame of each card.
 */
import { Clock, User } from 'lucide-react'
import { dayAndMonth, parseServerDate } from '@/core/time'
import type { ColumnDrag } from '@/ui_kit/useColumnDrag'
import { dealSum, isDealOverdue, type PipelineCardRecord, type PipelineStageRecord, stageColor } from '../pipeline'
import { tint } from '../tint'

interface Props {
  stage: PipelineStageRecord
  /** None where nothing can be dragged. */
  drag: ColumnDrag<number, PipelineStageRecord> | undefined
  onOpenStage: () => void
  onOpenCard: (id: number) => void
}

/**
 * Where drag is undefined the spread adds no props and the column is a plain list. The number and
 * sum in the head come from the stage record and are not added up from the cards below.
 */
export const PipelineStageColumn = ({ stage, drag, onOpenStage, onOpenCard }: Props) => (
  <section
    className="deal-column"
    aria-label={stage.name}
    style={tint(stageColor(stage))}
    {...drag?.columnProps(stage)}
  >
    <button type="button" className="deal-column-head" title="Налаштувати стадію" onClick={onOpenStage}>
      <b className="deal-stage-name">{stage.name}</b>
      <span>
        {stage.cards_count} · {dealSum(stage.cards_value_uah)}
      </span>
    </button>
    {stage.cards.map((card) => (
      <DealCard key={card.id} card={card} drag={drag} onClick={() => onOpenCard(card.id)} />
    ))}
    {stage.cards.length === 0 && <p className="deal-column-empty">Порожньо</p>}
  </section>
)

/**
 * The overdue mark is either true or left out: React would write false as the text "false", and a
 * style that asks only whether the attribute exists would still match.
 */
function DealCard({ card, drag, onClick }: { card: PipelineCardRecord; drag: Props['drag']; onClick: () => void }) {
  const due = parseServerDate(card.due_at)
  return (
    // Firefox drags no button, so the frame around it is what is carried.
    <div className="deal-card" data-overdue={isDealOverdue(card) || undefined} {...drag?.cardProps(card.id)}>
      <button type="button" onClick={onClick}>
        <b>{card.title}</b>
        <span className="deal-card-marks">
          {card.value_uah !== null && <span className="deal-card-sum">{dealSum(card.value_uah)}</span>}
          {card.order_id && <span className="kx-mono">#{card.order_id}</span>}
          {due && (
            <span className="deal-card-due">
              <Clock size={12} aria-hidden="true" />
              {dayAndMonth(due)}
            </span>
          )}
          {card.assignee_label && (
            <span>
              <User size={12} aria-hidden="true" />
              {card.assignee_label}
            </span>
          )}
        </span>
      </button>
    </div>
  )
}
