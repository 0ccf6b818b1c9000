import { type MouseEvent, useContext, useState } from 'react'
import { createRoot } from 'react-dom/client'
import type { Question } from '@/core/askFirst'
import { watchRepeats } from '@/core/doublePress'
import { Button } from './Button'
import { DialogFooter } from './Dialog'
import { DialogFrameContext, LiquidGlassModal } from './LiquidGlassModal'
import { ThemedPortal } from './ThemedPortal'
import { useClosing } from './useClosing'
import './QuestionDialog.css'

/** Answers whether the user wants it: every way out but the one button means that he does not. */
export function showQuestion(question: Question): Promise<boolean> {
  // Any part of any face asks: nobody has to mount the question beforehand.
  const root = createRoot(document.createElement('div'))
  return new Promise((answer) =>
    root.render(<QuestionDialog {...question} onAnswer={answer} onClosed={() => root.unmount()} />),
  )
}

interface Props extends Question {
  onAnswer: (isWanted: boolean) => void
  onClosed: () => void
}
function QuestionDialog({ onAnswer, onClosed, ...question }: Props) {
  const { isOpen, close } = useClosing(onClosed)
  const [isRepeat] = useState(watchRepeats)
  function answer(isWanted: boolean) {
    close()
    onAnswer(isWanted)
  }
  function refuseRepeats(click: MouseEvent) {
    if (isRepeat(click.nativeEvent)) click.stopPropagation()
  }
  return (
    <ThemedPortal>
      <div onClickCapture={refuseRepeats}>
        <LiquidGlassModal open={isOpen} maxWidth={420} onClose={() => answer(false)}>
          <Content {...question} onAnswer={answer} />
        </LiquidGlassModal>
      </div>
    </ThemedPortal>
  )
}

function Content({ title, text, verb, isDanger, onAnswer }: Question & Pick<Props, 'onAnswer'>) {
  const { titleId } = useContext(DialogFrameContext)
  return (
    <>
      <div className="lg-body kx-question">
        <small data-tone={isDanger ? 'bad' : undefined}>{isDanger ? 'Увага' : 'Підтвердження'}</small>
        <h2 id={titleId}>{title}</h2>
        {text && <p>{text}</p>}
      </div>
      <DialogFooter>
        <Button size="lg" autoFocus onClick={() => onAnswer(false)}>
          Скасувати
        </Button>
        <Button size="lg" kind={isDanger ? 'danger' : 'primary'} onClick={() => onAnswer(true)}>
          {verb}
        </Button>
      </DialogFooter>
    </>
  )
}
