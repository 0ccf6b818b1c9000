import { pickLang } from '@/core/lang'

interface Props {
  /** How many the server has sent, before any search or filter of the screen's own. */
  count: number
  /** How many were asked for. */
  most: number
}
/** Ends a list that has no pages: without it, a search among the latest passes for one among all. */
export const LatestOnly = ({ count, most }: Props) =>
  count < most ? null : (
    <p className="kx-hint">
      {pickLang(`Давніших, ніж останні ${most}, тут немає.`, `Nothing older than the latest ${most} is here.`)}
    </p>
  )
