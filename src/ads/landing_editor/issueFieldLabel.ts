/**
 * Turns the dotted path of a field into words a seller can read, by naming each segment from a
 * table and joining the names with arrows.
 */
const ISSUE_FIELD_LABELS: Readonly<Record<string, string>> = {
  headline: 'Заголовок',
  subheadline: 'Підзаголовок',
  kicker: 'Надзаголовок',
  title: 'Заголовок блоку',
  intro: 'Вступ',
  text: 'Текст',
  bullets: 'Пункт',
  items: 'Пункт',
  q: 'Питання',
  a: 'Відповідь',
  problem: 'Проблема',
  solution: 'Рішення',
  problem_title: 'Заголовок проблеми',
  solution_title: 'Заголовок рішення',
  pull: 'Цитата',
  k: 'Назва',
  v: 'Значення',
  label: 'Підпис',
  value: 'Число',
  unit: 'Одиниця',
  cta_text: 'Текст кнопки',
  brand: 'Назва бренду',
  rows: 'Рядок',
  highlights: 'Цифра',
  fact: 'Факт',
}

/** "items.2.text" reads "Пункт 3 → Текст". */
export function issueFieldLabel(path = ''): string {
  const labels: string[] = []
  for (const segment of path.split('.')) {
    // A segment without a label stands as it is. A number counts from zero and joins the label
    // before it, raised by one; with no label before it, it is dropped, so "0.own" gives "own".
    if (!/^\d+$/.test(segment)) labels.push(ISSUE_FIELD_LABELS[segment] ?? segment)
    else if (labels.length) labels.push(`${labels.pop()} ${Number(segment) + 1}`)
  }
  return labels.join(' → ')
}
