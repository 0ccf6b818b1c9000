interface Props {
  /** How many the server has sent. */
  count: number
  /** More it never sends. */
  most: number
}
/** Ends what a search has found when that was cut: who doesn't see it there would think that it doesn't exist. */
export const FirstOnly = ({ count, most }: Props) =>
  count < most ? null : <p className="kx-hint">Тут перші {most}, решту знайде точніший пошук.</p>
