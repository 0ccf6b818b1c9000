/*
 * Takes typed questions and uploaded files for the assistant and answers both through the same
 * talk function. That function runs the chosen reply through the AI wrapper, stores the exchange
 * and returns the answer. Files are first read for table rows, then held to an hourly limit
 * counted from the stored talks, and answered by their kind.
 */
import { ASSISTANT_FILE_MB } from '@/assistant/advice'
import { hasRight } from '@/core/access'
import { askAi } from '../core/ai'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { kindOfType, typeOfBytes } from '../core/fileTypes'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { readTable } from '../core/tables'
import type { UploadedFile } from '../core/uploads'
import { counted } from './alerts'
import { answerQuestion, type Outcome, TO_SUPPORT } from './answers'

const FILES_AN_HOUR = 20
const PAGE = field.cut(40)

/** Plays the AI, and keeps the talk for the operator. */
function talk(call: RouteCall<{ page: string }>, question: string, play: () => Outcome, is_file = false) {
  // The reply is passed as a function, so askAi takes charge of it along with the question's text.
  // The caller supplies the text to keep, which for a file is its name and the note.
  const { store, user, body, at } = call
  // An operator's question in someone's session is answered but not stored. It therefore neither
  // counts towards the hourly file limit nor serves as the earlier question for a later one.
  const isOwn = !call.session.acting_operator
  const {
    answer,
    status,
    tools = '',
  } = askAi(store, { feature: 'data_chat', prompt: question, isQuestion: isOwn }, at, play)
  if (isOwn)
    store.assistantTalk.put({
      id: store.assistantTalk.nextId(),
      user_id: user.id,
      created_at: at,
      question,
      answer: answer.text,
      status,
      tools,
      page: body.page,
      is_file,
    })
  return playedAnswer(answer, question)
}

function answerFile({ user }: RouteCall, { bytes }: UploadedFile, rows: number): Outcome {
  // The kind comes from the bytes, so a photo with a wrong extension is still answered as a photo.
  const kind = kindOfType(typeOfBytes(bytes))
  if (kind === 'image') {
    // Without the listing right the text stays the same, but no button is offered.
    const actions = hasRight(user, 'listing') ? [{ label: 'Зробити AI-картку', go: 'ai_card' }] : []
    return {
      status: 'ok',
      answer: {
        text: 'Фото отримав. Якщо це ваш товар, з нього вийде AI-картка з описом і студійними фото.',
        mood: 'wow',
        actions,
      },
    }
  }
  if (kind === 'pdf') {
    const text =
      'З PDF я товарів не дістану. Якщо це прайс, надішліть його в Excel чи CSV; інший документ покажіть підтримці.'
    return { status: 'ok', answer: { text, mood: 'think', actions: [TO_SUPPORT] } }
  }
  if (rows > 0) {
    // The import button needs both rights: to see the stock and to edit it.
    const actions =
      hasRight(user, 'stock') && hasRight(user, 'stock_edit')
        ? [{ label: 'Імпортувати товари', go: 'import_products' }]
        : []
    const text = `Бачу таблицю: ${counted(rows, 'рядок', 'рядки', 'рядків')}. Якщо це прайс чи залишки, товари з неї можна завести на склад.`
    return { status: 'ok', answer: { text, mood: 'happy', actions } }
  }
  // Reached by unknown kinds and also by tables in which no rows were found.
  return {
    status: 'blocked',
    answer: { text: 'Цей файл я не відкрию. Надішліть фото, PDF, Excel або CSV.', mood: 'hold', blocked: true },
  }
}

/** 0 for what is no table. */
async function countRows(file: UploadedFile | undefined) {
  if (!file || !/\.(xlsx|csv)$/i.test(file.name)) return 0
  // A table that cannot be read counts as having no rows, so the person gets the blocked answer
  // instead of a failed request.
  return (await readTable(file).catch(() => [])).length
}

export default [
  route('POST /api/onboarding/ask', { right: 'member', body: { question: field.filled(800), page: PAGE } }, (call) =>
    talk(call, call.body.question, () => answerQuestion(call, call.body.question)),
  ),

  route(
    'POST /api/onboarding/file',
    {
      right: 'member',
      maxMb: ASSISTANT_FILE_MB + 1,
      body: { question: field.cut(800), page: PAGE },
      // Reading a table is asynchronous while the handler is not, so the rows are counted
      // beforehand and arrive as call.prepared.
      prepare: ({ upload }) => countRows(upload.file('file')),
    },
    (call) => {
      const file = call.upload.needFile('file')
      const hourAgo = timeBefore(call.now, 1 / 24)
      const lately = call.store.assistantTalk
        .where('user_id', call.user.id)
        .filter((one) => one.is_file && one.created_at > hourAgo)
      // With 19 stored files in the past hour one more passes; with 20 the next is refused.
      if (lately.length >= FILES_AN_HOUR) refuse(429, 'Забагато файлів за годину')
      // The trim removes the space left after the bracket when the file came without a question.
      const question = `[файл: ${file.name.slice(0, 200)}] ${call.body.question}`.trim()
      return talk(call, question, () => answerFile(call, file, call.prepared), true)
    },
  ),
]
