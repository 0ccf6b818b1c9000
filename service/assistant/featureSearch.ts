import { FEATURE_ENTRIES } from '@/assistant/featureTable'
import type { FeatureEntry } from '@/core/shell'

const FILLERS = new Set(
  'для мені мій моя мої моїх можна треба хочу будь ласка щоб або при про якщо чому коли день добрий kordyx прямо зробити'.split(
    ' ',
  ),
)

/** Words without their endings. */
const stemsOf = (text: string) =>
  new Set(
    (text.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? [])
      .filter((word) => !FILLERS.has(word))
      .map((word) => word.slice(0, word.length > 5 ? 5 : 4)),
  )

const INDEX = FEATURE_ENTRIES.map((entry) => ({ entry, title: stemsOf(entry.title), desc: stemsOf(entry.desc) }))

/** The entry that is most about a question; none unless its title has one of the words, and it has half of them. */
export function bestFeature(question: string, isOpen: (entry: FeatureEntry) => boolean = () => true) {
  const asked = [...stemsOf(question)]
  const scored = INDEX.flatMap(({ entry, title, desc }) => {
    const inTitle = asked.filter((stem) => title.has(stem)).length
    const known = asked.filter((stem) => title.has(stem) || desc.has(stem)).length
    if (inTitle === 0 || known * 2 < asked.length || !isOpen(entry)) return []
    return { entry, score: inTitle + known + inTitle / title.size }
  })
  const leads = ({ go }: FeatureEntry) => Number(Boolean(go))
  // Of two equally good entries, the one that gives the answer a button.
  return scored.sort((one, other) => other.score - one.score || leads(other.entry) - leads(one.entry))[0]?.entry
}

export const featureText = ({ title, desc, where }: FeatureEntry) =>
  [title, desc, where && `Де: ${where}`].filter(Boolean).join('\n')
