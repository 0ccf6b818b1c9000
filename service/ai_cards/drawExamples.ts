/** Draws the examples of the card tasks anew: `npx tsx service/ai_cards/drawExamples.ts`. */
import { writeFileSync } from 'node:fs'
import { CARD_CATEGORIES, CATEGORY_PHOTO_SETS } from '@/ai_cards/cardCategories'
import { CARD_TASKS, type CardTask, cardExampleName } from '@/ai_cards/cardTasks'
import { drawCard, newCanvas } from './cardPicture'
import { CATEGORY_SHAPES } from './playedProducts'

const SIDE = 480
/**
 * Cells are parted by semicolons, and the first row holds as many as the others, since each row
 * divides its width by its own number of cells.
 */
const TABLES = {
  grid: ['Розмір;Груди;Талія', 'S;84–88;64–68', 'M;88–92;68–72', 'L;92–96;72–76', 'XL;96–100;76–80'],
  specs: ['Матеріал;сталь', 'Обʼєм;750 мл', 'Вага;420 г', 'Висота;29 см', 'Колір;синій'],
}

async function drawTable(title: string, rows: string[]) {
  const { canvas, pen, write } = await newCanvas(SIDE, SIDE)
  pen.fillStyle = '#ffffff'
  pen.fillRect(0, 0, SIDE, SIDE)
  pen.fillStyle = '#16151a'
  write(title, SIDE / 2, 70, 42)
  for (const [place, row] of rows.entries()) {
    // Five rows of 62 below the title end at 125 + 5 × 62 = 435, inside the 480 of the canvas; a
    // sixth would run over its edge.
    const top = 125 + place * 62
    pen.fillStyle = place % 2 ? '#ffffff' : '#ecebf1'
    pen.fillRect(30, top, SIDE - 60, 62)
    pen.fillStyle = '#16151a'
    const cells = row.split(';')
    // Writes at the middle of each column: three cells in a width of 420 land at 100, 240 and 380.
    for (const [column, cell] of cells.entries())
      write(cell, 30 + ((SIDE - 60) * (column + 0.5)) / cells.length, top + 31, 28)
  }
  return canvas
}

for (const [place, [category]] of CARD_CATEGORIES.entries()) {
  const tasks: readonly string[] = CATEGORY_PHOTO_SETS[category]
  // The general category takes the rows that name no task, the others those whose task is in their
  // photo set.
  const isDrawn = ({ task }: CardTask) => (category === 'all' ? !task : tasks.includes(task ?? ''))
  for (const row of CARD_TASKS.filter(isDrawn)) {
    const canvas = row.template
      ? await drawTable(row.label, TABLES[row.template])
      : await drawCard({
          scene: row.task ?? row.ex ?? '',
          width: SIDE,
          height: row.aspect ? SIDE * 1.25 : SIDE,
          title: 'Новинка сезону',
          benefits: ['Надійні матеріали', 'Легкий догляд', 'Зручно щодня'],
          shape: CATEGORY_SHAPES[category === 'all' ? (row.cats?.[0] ?? 'sport') : category],
          hue: (180 + place * 37) % 360,
        })
    // The name depends on the category too, since one row can be drawn for several. The folder
    // must exist, as writing a file does not create it.
    writeFileSync(`public/ai-card-examples/${cardExampleName(row, category)}.jpg`, await canvas.encode('jpeg', 80))
  }
}
