import { FEATURE_ENTRIES } from '@/assistant/featureTable'
import type { FeatureEntry } from '@/core/shell'

const FILLERS = new Set(
  'для мені мій моя мої моїх можна треба хочу будь ласка щоб або при про якщо чому коли день добрий kordyx прямо зробити'.split(
    ' ',
  ),
)

/** What may be done with anything: such a word tells nothing of what a question is about. */
const DEEDS = /^(дода|змін|подив|знайт|налаш|підкл|роби|зроб|бачи|відкр)/

/** Words without their endings. */
const stemsOf = (text: string) => [
  ...new Set(
    (text.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? [])
      .filter((word) => !FILLERS.has(word))
      .map((word) => word.slice(0, word.length < 5 ? 3 : word.length < 8 ? 4 : 5)),
  ),
]
/** A short word's stem is the beginning of a longer form's. */
const has = (stems: readonly string[], asked: string) =>
  stems.some((stem) => stem.startsWith(asked) || asked.startsWith(stem))

/** What the menu leads to is found by its own name: «Чати», «Додати товар». */
const NAME_IN_MENU = /^Меню → .*«([^«»]+)»$/
const INDEX = FEATURE_ENTRIES.map((entry) => {
  const [title, name] = [stemsOf(entry.title), stemsOf(NAME_IN_MENU.exec(entry.where ?? '')?.[1] ?? '')]
  return { entry, title, name, all: [...title, ...name, ...stemsOf(entry.desc)] }
})

/** The entry that is most about a question; none unless its title has one of the words, and it has half of them. */
export function bestFeature(question: string, isOpen: (entry: FeatureEntry) => boolean = () => true) {
  // What few entries speak of tells more than what most do.
  const asked = stemsOf(question).map((stem) => {
    const known = INDEX.filter(({ all }) => has(all, stem)).length
    return { stem, weight: Math.log(INDEX.length / Math.max(1, known)) * (DEEDS.test(stem) ? 0.3 : 1) }
  })
  const weigh = (stems: readonly string[]) =>
    asked.reduce((sum, { stem, weight }) => sum + (has(stems, stem) ? weight : 0), 0)
  const whole = asked.reduce((sum, { weight }) => sum + weight, 0)
  const scored = INDEX.flatMap(({ entry, title, name, all }) => {
    const isNamed = name.length === asked.length && asked.every(({ stem }) => has(name, stem))
    const [inTitle, known] = [weigh(title), weigh(all)]
    if (!(isNamed || (inTitle > 0 && known * 2 >= whole)) || !isOpen(entry)) return []
    return { entry, score: isNamed ? Number.POSITIVE_INFINITY : inTitle + known + inTitle / title.length }
  })
  const leads = ({ go }: FeatureEntry) => Number(Boolean(go))
  // Of two equally good entries, the one that gives the answer a button.
  return scored.sort((one, other) => other.score - one.score || leads(other.entry) - leads(one.entry))[0]?.entry
}

export const featureText = ({ title, desc, where }: FeatureEntry) =>
  [title, desc, where && `Де: ${where}`].filter(Boolean).join('\n')
