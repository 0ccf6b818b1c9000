import { useContext, useRef } from 'react'
import { createRoot } from 'react-dom/client'
import type { Question } from '@/core/askFirst'
import { FINGER_PX, UNSEEN_MS } from '@/core/doublePress'
import { Button } from './Button'
import { DialogFooter } from './Dialog'
import { DialogFrameContext, LiquidGlassModal } from './LiquidGlassModal'
import { ThemedPortal } from './ThemedPortal'
import { useClosing } from './useClosing'
import './QuestionDialog.css'

/** Nobody reads a question and answers it in less time. */
const UNREAD_MS = 1000

/** Answers whether the user wants it: every way out but the one button means that he does not. */
export function showQuestion(question: Question, asking?: MouseEvent): Promise<boolean> {
  // Any part of any face asks: nobody has to mount the question beforehand.
  const root = createRoot(document.createElement('div'))
  return new Promise((answer) =>
    root.render(<QuestionDialog {...question} asking={asking} onAnswer={answer} onClosed={() => root.unmount()} />),
  )
}

interface Props extends Question {
  /** The press that has asked. */
  asking: MouseEvent | undefined
  onAnswer: (isWanted: boolean) => void
  onClosed: () => void
}
function QuestionDialog({ asking, onAnswer, onClosed, ...question }: Props) {
  const { isOpen, close } = useClosing(onClosed)
  const since = useRef(performance.now())
  function answer(isWanted: boolean) {
    close()
    onAnswer(isWanted)
  }
  /**
   * More presses on what has asked, by a key or at the same place, are no answer: who goes on pressing hasn't read yet. Nor is
   * any press as it comes: some questions follow a long job, and meet somebody who works elsewhere on the page.
   */
  function refuseUnread(click: MouseEvent) {
    const { isTrusted, detail, clientX, clientY } = click
    const distance = asking ? Math.hypot(clientX - asking.clientX, clientY - asking.clientY) : FINGER_PX
    const isRepeat = detail === 0 || distance < FINGER_PX
    // What a program presses for somebody comes at once, and is meant.
    if (!isTrusted || performance.now() - since.current > (isRepeat ? UNREAD_MS : UNSEEN_MS)) return
    since.current = performance.now()
    click.stopPropagation()
  }
  return (
    <ThemedPortal>
      <div onClickCapture={(click) => refuseUnread(click.nativeEvent)}>
        <LiquidGlassModal open={isOpen} maxWidth={420} onClose={() => answer(false)}>
          <Content {...question} onAnswer={answer} />
        </LiquidGlassModal>
      </div>
    </ThemedPortal>
  )
}

function Content({
  title,
  text,
  picture,
  verb,
  refusal = 'Скасувати',
  isDanger,
  onAnswer,
}: Question & Pick<Props, 'onAnswer'>) {
  const { titleId } = useContext(DialogFrameContext)
  return (
    <>
      <div className="lg-body kx-question">
        <small data-tone={isDanger ? 'bad' : undefined}>{isDanger ? 'Увага' : 'Підтвердження'}</small>
        <h2 id={titleId}>{title}</h2>
        {text && <p>{text}</p>}
        {picture && <img src={picture} alt="" />}
      </div>
      <DialogFooter>
        <Button size="lg" autoFocus onClick={() => onAnswer(false)}>
          {refusal}
        </Button>
        <Button size="lg" kind={isDanger ? 'danger' : 'primary'} onClick={() => onAnswer(true)}>
          {verb}
        </Button>
      </DialogFooter>
    </>
  )
}
