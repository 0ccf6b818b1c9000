/*
 * Turns the markdown articles into `SitePage` records once, when the module loads. Each source
 * passes through `readPage`, which splits it, fills the marks and hands the text to `readBlocks`;
 * the result is then sorted by address.
 */
import type { FaqPair } from '../content/modules'
import { readBlocks } from '../prose/blocks'
import { byPath, inLanguage, languageOf, MIGRATION_PATH, type SitePage, signUpLink } from './sitePage'

const SOURCES = import.meta.glob<string>('../articles/*.md', { query: '?raw', import: 'default', eager: true })

const HOW_TO_START = {
  uk: `## Як почати

1. [Створіть акаунт]({{signup}}): вкажіть імʼя, телефон і те, де продаєте, а тоді пошту й пароль.
2. У Налаштування → ФОПи натисніть «Додати ФОП» і вставте токен свого майданчика.
3. Додайте ключ Нової Пошти, а за потреби — касу й банк.
4. Проведіть одне замовлення від початку до кінця. Далі вмикайте автоматизації по одній.`,
  ru: `## Как начать

1. [Создайте аккаунт]({{signup}}): укажите имя, телефон и то, где продаёте, а затем почту и пароль.
2. В разделе «Налаштування → ФОПи» нажмите «Додати ФОП» и вставьте токен своей площадки. Интерфейс Kordyx — на украинском.
3. Добавьте ключ Новой Почты, а при необходимости — кассу и банк.
4. Проведите один заказ от начала до конца. Затем включайте автоматизации по одной.`,
}

/** A file is its fields (`name: value`), its text and its questions, parted by `---`. `{{start}}` is the first steps. */
function readPage(source: string): SitePage {
  // A missing part becomes empty and a fourth is dropped, so the text itself can't hold a bare
  // `---` line.
  const [head = '', body = '', questions = ''] = source.split('\n---\n')
  // A value runs to the end of its line and may hold colons. Of a repeated field the last wins.
  // `path` is required: without it `languageOf` throws and the module fails to load.
  const fields = Object.fromEntries([...head.matchAll(/^(\w+): (.+)$/gm)].map(([, name, value]) => [name, value]))
  const { path, name, heading, lead, updated, topic, key, keywords, robots, frame } = fields
  const language = languageOf(path)
  // The first steps go in before the links, because they carry a `{{signup}}` of their own.
  const text = body.replace('{{start}}', HOW_TO_START[language]).replaceAll('{{signup}}', signUpLink({ path, key }))
  return {
    ...{ path, name, heading, lead, updated, topic, key, keywords, robots },
    title: topic ? heading : `${heading} — Kordyx`,
    description: lead,
    parent: parentOf(path, Boolean(topic)),
    isPlain: frame === 'plain',
    blocks: readBlocks(text),
    faq: [...questions.matchAll(/^\? (.+)\n(.+)$/gm)].map(
      ([, question = '', answer = '']): FaqPair => [question, answer],
    ),
  }
}

function parentOf(path: string, isArticle: boolean): SitePage['parent'] {
  if (isArticle) return ['Блог', inLanguage(languageOf(path), '/blog/')]
  // The match is exact, so other pages that aren't articles get no parent.
  return path === MIGRATION_PATH ? ['Порівняння', '/compare/'] : undefined
}

export const WRITTEN_PAGES = Object.values(SOURCES).map(readPage).sort(byPath)
