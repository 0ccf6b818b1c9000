import { type DragEvent, useState } from 'react'

/**
 * Cards that are carried from column to column. The carried card gets `data-carried`, the column under it `data-over`;
 * both are set on the elements, so that nothing renders while a card is on its way. Touch screens and keyboards don't
 * drag: give the card a menu too.
 */
export function useColumnDrag<Item, Column>(onMove: (item: Item, column: Column) => void) {
  const [drag] = useState(() => columnDrag<Item, Column>(onMove))
  drag.onMove = onMove
  return drag
}
export type ColumnDrag<Item, Column> = ReturnType<typeof columnDrag<Item, Column>>

const mark = ({ currentTarget }: DragEvent, name: string, isOn: boolean) => currentTarget.toggleAttribute(name, isOn)

function columnDrag<Item, Column>(onMove: (item: Item, column: Column) => void) {
  let carried: Item | undefined
  const drag = {
    onMove,
    cardProps: (item: Item) => ({
      draggable: true,
      onDragStart(event: DragEvent) {
        // Firefox starts no drag that carries nothing.
        event.dataTransfer.setData('text/plain', ' ')
        event.dataTransfer.effectAllowed = 'move'
        carried = item
        mark(event, 'data-carried', true)
      },
      onDragEnd(event: DragEvent) {
        carried = undefined
        mark(event, 'data-carried', false)
      },
    }),
    /** `onMove` also hears of a card that is put back into its own column. */
    columnProps: (column: Column) => ({
      onDragOver(event: DragEvent) {
        if (carried === undefined) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        mark(event, 'data-over', true)
      },
      onDragLeave(event: DragEvent) {
        const { currentTarget, relatedTarget } = event
        if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) mark(event, 'data-over', false)
      },
      onDrop(event: DragEvent) {
        event.preventDefault()
        mark(event, 'data-over', false)
        const item = carried
        carried = undefined
        // After the drag has ended: a question would hold it.
        if (item !== undefined) setTimeout(() => drag.onMove(item, column))
      },
    }),
  }
  return drag
}
