import { useState } from 'react'

/**
 * Which row of a list is open beside it: the first one, until another is chosen. One that comes to the head of the list
 * later doesn't take its place, nor that of what is typed and ticked there.
 *
 *     const [pipeline, open] = useOpened(pipelines)
 */
export function useOpened<Row extends { id: number }>(rows: readonly Row[]) {
  const [openedId, setOpenedId] = useState<number>()
  const opened = rows.find(({ id }) => id === openedId) ?? rows[0]
  if (opened && opened.id !== openedId) setOpenedId(opened.id)
  return [opened, setOpenedId] as const
}
