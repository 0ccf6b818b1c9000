/*
 * Keeps the talk with the mascot as a list of messages and sends questions, files and tasks to the
 * server. Questions and files go through awaitAnswer, which opens the chat, blocks further sending
 * while it waits and turns a failure into a message. Tasks run beside that: each puts up a
 * placeholder message and later overwrites it. Message ids tie an answer to its file and a task's
 * result to its placeholder.
 */
import { useRef, useState } from 'react'
import { errorText, isOffline, isRefusal } from '@/core/api/failures'
import { useKept } from '@/core/useKept'
import { ASSISTANT_FILE_MB, type AssistantAnswer } from '../advice'
import { postFile, postQuestion, postTask, report } from '../widget/assistantData'
import type { UpdatePanel } from '../widget/panelState'

export interface AssistantMessage extends AssistantAnswer {
  id: number
  /** The seller, or the mascot. */
  who: 'u' | 'b'
  file?: { name: string; thumb?: string }
}

const OFFLINE: AssistantAnswer = { text: 'Немає звʼязку — спробуйте ще раз за хвилину.', mood: 'hold' }
const NO_ANSWER: AssistantAnswer = {
  text: 'Не вийшло відповісти — давайте я попрошу нашу команду вам подзвонити.',
  mood: 'sad',
  actions: [{ label: 'Подзвоніть мені', go: 'callback' }],
}
const UNREAD_FILE: AssistantAnswer = { text: 'Не вдалося розібрати файл — спробуйте ще раз.', mood: 'sad' }
const TOO_MANY_FILES: AssistantAnswer = { text: 'Забагато файлів за годину — спробуйте трохи згодом.', mood: 'sad' }
const TASK_FAILED = 'Не вийшло — спробуйте ще раз трохи пізніше.'

/** Its button imports the file that it speaks of, also when another has been sent since. */
const aboutFile = (answer: AssistantAnswer, id: number): AssistantAnswer => ({
  ...answer,
  actions: answer.actions?.map((one) => (one.go === 'import_products' ? { ...one, go: `${one.go}:${id}` } : one)),
})

/** The talk with the mascot. It lasts as long as the page. */
export function useChat(page: string, step: string | null, update: UpdatePanel) {
  const [messages, setMessages] = useState<AssistantMessage[]>([])
  const [input, setInput] = useKept('assistant-question', '')
  const [isBusy, setBusy] = useState(false)
  // Keyed by message id. A Map keeps the order of insertion, so its last value is the file sent
  // last, as fileOf needs.
  const files = useRef(new Map<number, File>())
  const lastId = useRef(0)
  const runningTasks = useRef(new Set<string>())

  function add(message: Omit<AssistantMessage, 'id'>) {
    const id = ++lastId.current
    setMessages((all) => [...all, { ...message, id }])
    return id
  }
  // Taken from the messages of this render, so it doesn't yet hold the question being sent, which
  // travels on its own. A file sent without words is stood in for by its name.
  const history = messages.map(({ who, text, file }) => ({
    role: who === 'u' ? 'user' : 'assistant',
    content: text || (file ? `[файл: ${file.name}]` : ''),
  }))

  async function awaitAnswer(
    asked: Promise<AssistantAnswer | null>,
    otherwise: (problem?: unknown) => AssistantAnswer,
  ) {
    update({ mode: 'chat', open: true })
    setBusy(true)
    // A rejection becomes an answer here, so the lines below still run and isBusy is cleared. An
    // answer that is null or has no text is replaced too, by otherwise() without a problem.
    const answer = await asked.catch((problem) => (isOffline(problem) ? OFFLINE : otherwise(problem)))
    add({ ...(answer?.text ? answer : otherwise()), who: 'b' })
    setBusy(false)
  }

  /** Without a question, the input's text is asked. */
  function askAssistant(given?: string) {
    const question = (given ?? input).trim()
    if (!question || isBusy) return
    add({ who: 'u', text: question })
    if (given === undefined) setInput('')
    report(step, 'ask')
    void awaitAnswer(postQuestion({ question, history, page }), () => NO_ANSWER)
  }

  function sendAssistantFile(file: File) {
    if (isBusy) return
    // The text below spells out its limit, so a change of the constant has to be repeated there.
    if (file.size > ASSISTANT_FILE_MB * 1024 * 1024) {
      add({ who: 'b', text: 'Файл більший за 10 МБ — надішліть менший.', mood: 'hold' })
      return update({ mode: 'chat' })
    }
    const question = input.trim()
    const thumb = file.type.startsWith('image/') ? URL.createObjectURL(file) : undefined
    const id = add({ who: 'u', text: question, file: { name: file.name, thumb } })
    files.current.set(id, file)
    setInput('')
    report(step, 'file')
    // With message id 7 the action 'import_products' becomes 'import_products:7', which keeps its
    // button tied to this file after later ones are sent.
    const asked = postFile(file, { question, history, page }).then((answer) => answer && aboutFile(answer, id))
    void awaitAnswer(asked, (problem) => (isRefusal(problem) && problem.status === 429 ? TOO_MANY_FILES : UNREAD_FILE))
  }

  /** Has the server do something; a second press meanwhile does nothing. */
  async function runTask(code: string) {
    // A ref changes at once, so a second press is caught even before the next render.
    if (runningTasks.current.has(code)) return
    runningTasks.current.add(code)
    update({ mode: 'chat', open: true })
    const id = add({ who: 'b', text: 'Секунду, роблю…', mood: 'think' })
    // Both outcomes resolve to an answer, so the code is released below after a failure as well
    // and can be run again.
    const result = await postTask(code).then(
      (answer): AssistantAnswer => ({ text: answer?.text ?? '', mood: 'happy' }),
      (problem): AssistantAnswer => ({
        text: isOffline(problem) ? TASK_FAILED : errorText(problem, TASK_FAILED),
        mood: 'sad',
      }),
    )
    runningTasks.current.delete(code)
    setMessages((all) => all.map((one) => (one.id === id ? { ...one, ...result } : one)))
  }

  /** Of the message with this id, else the last one. */
  const fileOf = (id: number) => files.current.get(id) ?? [...files.current.values()].at(-1)

  return { messages, input, setInput, isBusy, fileOf, add, askAssistant, sendAssistantFile, runTask }
}
export type Chat = ReturnType<typeof useChat>
