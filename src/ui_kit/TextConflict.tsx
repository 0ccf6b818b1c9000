import { Button } from './Button'
import './TextConflict.css'

interface Props {
  mine: string
  theirs: string
  maxLength: number
  /** Gets the text that stays. */
  onChoose: (text: string) => void
}
/** Two people have written the same note: what one of them warns of must not vanish unseen. */
export const TextConflict = ({ mine, theirs, maxLength, onChoose }: Props) => (
  <div className="kx-text-conflict" role="alert">
    <p>
      {theirs ? (
        <>
          Хтось щойно написав: <b>{theirs}</b>
        </>
      ) : (
        'Хтось щойно стер цей текст.'
      )}
    </p>
    {theirs && <Button onClick={() => onChoose(`${theirs}\n${mine}`.trim().slice(0, maxLength))}>Лишити обидва</Button>}
    <Button onClick={() => onChoose(mine)}>Лише моє</Button>
    <Button onClick={() => onChoose(theirs)}>{theirs ? 'Лише нове' : 'Стерти'}</Button>
  </div>
)
