/*
 * Lets the user choose what pictures to make for a product: a whole photo set, a single photo or
 * an advertising poster. The mode decides which tiles are shown, what a press on a tile means and
 * which order form stands below them. The single task lives in the builder's state as cardType,
 * while the mode, the category and the marks of the set are local. Table texts are kept separately
 * for each draft key.
 */
import { useState } from 'react'
import { toggled } from '@/core/collections'
import { useKept } from '@/core/useKept'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { BuilderProps } from '../builder/Builder'
import { chosenTitle, type TypedTables, tablesKey } from '../builder/builderState'
import { CARD_CATEGORIES, CATEGORY_PHOTO_SETS, type CardCategory, detectCardCategory } from '../cardCategories'
import { CARD_TASKS, type CardTask, isTaskShown, taskOfKey } from '../cardTasks'
import { CardTaskTile } from './CardTaskTile'
import { requestCardImage, runPhotoSet } from './imageActions'
import { InlineSelect, PictureOrder, TableOrder } from './PictureOrder'
import { specsTableText } from './tableTexts'

const MODES = [
  ['set', 'Набір фото'],
  ['one', 'Одне фото'],
  ['ads', 'Реклама'],
] as const
type Mode = (typeof MODES)[number][0]

const FIRST_POSTER = CARD_TASKS.find(({ group }) => group === 'poster')
const SIZE_TABLE = taskOfKey('template:grid')

export function CardStylePicker({ builder, state, marketplace }: BuilderProps & { marketplace: string }) {
  const [mode, setMode] = useState<Mode>('set')
  const [pickedCategory, setPickedCategory] = useState<CardCategory | null>(null)
  // Null means that nobody has touched the marks, so the default applies; an empty array is a real
  // choice of nothing.
  const [setChoice, setSetChoice] = useState<CardTask[] | null>(null)

  const category = pickedCategory ?? detectCardCategory(chosenTitle(state) || state.scraped?.title)
  const chosen = taskOfKey(state.cardType) ?? CARD_TASKS[0]
  // Only edited text is kept. Text equal to the starting one is stored as undefined, so an
  // untouched table follows the specs when they change.
  const [tables, setTables] = useKept<TypedTables>(tablesKey(state.draftId), {})
  const specs = chosen.template === 'specs' ? specsTableText(state.generated?.specs ?? {}) : ''
  // A table that was already made opens with its own text, otherwise with the generated specs;
  // templates other than specs start empty.
  const firstTable = state.madeTables[chosen.key] ?? specs
  const photoSet = CATEGORY_PHOTO_SETS[category].flatMap((task) => CARD_TASKS.filter((row) => row.task === task))
  // The last match is taken, so a photo made again replaces the earlier one on its tile.
  const madeFor = (task: string | undefined) => state.images.findLast((photo) => photo.task === task)
  const isMade = (task: string | undefined) => madeFor(task) !== undefined
  // Until the user marks something, rows without a photo are chosen: with 2 of 5 made, 3 are
  // marked. After that the marks alone decide, so a finished photo can be ordered again.
  const toMake = photoSet.filter((row) => setChoice?.includes(row) ?? !isMade(row.task))
  const rowsOf = (group: CardTask['group']) =>
    CARD_TASKS.filter((row) => row.group === group && isTaskShown(row, category))

  // The aspect is set along with the task, so a format picked for the previous task does not carry
  // over.
  function choose(row: CardTask = CARD_TASKS[0]) {
    builder.set({ cardType: row.key, cardAspect: row.aspect ?? '1:1' })
  }
  // Keeps the chosen task among the tiles of the new mode: a poster is swapped for the first task
  // on entering single photos, and anything else for the first poster on entering advertising.
  function handleMode(next: Mode) {
    setMode(next)
    if (next === 'ads' && chosen.group !== 'poster') choose(FIRST_POSTER)
    if (next === 'one' && chosen.group === 'poster') choose()
  }
  function handleCategory(next: CardCategory) {
    setPickedCategory(next)
    // The marks were made on the rows of the former category's set.
    setSetChoice(null)
  }
  function handleSizeTable() {
    setMode('one')
    choose(SIZE_TABLE)
  }
  async function handleMake() {
    if (mode !== 'set') return requestCardImage(builder, marketplace, chosen)
    await runPhotoSet(builder, marketplace, toMake)
    // Back to the default marks after the run: rows that now have a photo lose theirs, and rows
    // still without one stay marked for another try.
    setSetChoice(null)
  }

  const markOf = (row: CardTask) =>
    mode === 'set'
      ? {
          isMarked: toMake.includes(row),
          isDimmed: !toMake.includes(row),
          made: madeFor(row.task)?.source,
          // Toggling starts from the marks on screen, not from setChoice. The first press on a
          // default of 3 rows therefore leaves the other marks as they were.
          onPress: () => setSetChoice(toggled(toMake, row)),
        }
      : { isMarked: row === chosen, onPress: () => choose(row) }
  const tilesOf = (rows: CardTask[]) => (
    <div className="ai-tasks">
      {rows.map((row) => (
        <CardTaskTile key={row.key} row={row} category={category} {...markOf(row)} />
      ))}
    </div>
  )
  const setLabel = toMake.length > 0 ? `Зробити ${toMake.length} фото` : 'Позначте фото'

  return (
    <>
      <div className="ai-line ai-apart">
        <GlassSeg size="sm" ariaLabel="Що зробити" options={MODES} value={mode} onChange={handleMode} />
        <InlineSelect
          label="Категорія"
          title={!pickedCategory && category !== 'all' ? 'Визначено за назвою товару' : undefined}
          value={category}
          options={CARD_CATEGORIES}
          onChange={handleCategory}
        />
      </div>
      {tilesOf(mode === 'ads' ? rowsOf('poster') : photoSet)}
      {mode === 'one' && <h3 className="ai-label">Таблиці без ШІ: безкоштовно, цифри точні</h3>}
      {mode === 'one' && tilesOf(rowsOf('template'))}
      {mode !== 'set' && (
        <p className="ai-quiet">
          {mode === 'ads' && 'Для соцмереж і додаткових фото, не для головного на Розетці. '}
          <b>{chosen.label}:</b> {chosen.desc}
        </p>
      )}
      {mode === 'set' && category === 'clothes' && !isMade('grid') && (
        <p className="ai-quiet">
          Для одягу на Розетці обовʼязкова таблиця розмірів:{' '}
          <button type="button" className="kx-op-link" onClick={handleSizeTable}>
            зробити таблицю
          </button>
          .
        </p>
      )}
      {mode === 'one' && chosen.template ? (
        <TableOrder
          builder={builder}
          state={state}
          row={chosen}
          text={tables[chosen.key] ?? firstTable}
          onText={(text) => setTables({ ...tables, [chosen.key]: text === firstTable ? undefined : text })}
        />
      ) : (
        <PictureOrder
          builder={builder}
          state={state}
          label={mode === 'set' ? setLabel : 'Зробити фото'}
          canMake={mode !== 'set' || toMake.length > 0}
          hasFormat={mode !== 'set'}
          onMake={handleMake}
        />
      )}
      <p className="ai-quiet">
        Плитки — приклади. Перед публікацією звірте нові фото з товаром: форму, колір, комплект і кожне слово.
      </p>
    </>
  )
}
