/*
 * Shows what moderation has said of a landing: the rules of a restricted category, the remarks on
 * its texts, or both. The remarks are counted by severity first, and that count sets the tone and
 * the heading; each then becomes a row, with a way to its block if the caller gives one.
 */
import { TriangleAlert } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import type { AdModerationRecord, ModerationIssue } from '../adProject'
import { issueFieldLabel } from './issueFieldLabel'

/**
 * Limits the rows only, not the counts: of 14 remarks 12 are listed, and the last line says that 2
 * more remain.
 */
const MOST_SHOWN = 12
/**
 * A severity outside this table gets the ink "dim" in a row.
 */
export const SEVERITY_INKS = { block: 'bad', warn: 'warn' } as const

interface RowProps {
  it: ModerationIssue
  sectionName?: string
  onGo?: () => void
}
const ModerationIssueRow = ({ it, sectionName, onGo }: RowProps) => (
  <li className="le-issue">
    <i data-ink={SEVERITY_INKS[it.severity] ?? 'dim'} />
    <div>
      <p>
        <b>«{it.phrase}»</b> — {it.reason}
      </p>
      <p className="ah-hint">
        {sectionName && `${sectionName} · `}
        {issueFieldLabel(it.field)}
        {it.severity === 'block' ? ' · блокує публікацію' : ' · порада'}
      </p>
      {onGo && (
        <Button kind="ghost" onClick={onGo}>
          Перейти до блоку
        </Button>
      )}
    </div>
  </li>
)

interface Props {
  mod?: AdModerationRecord | null
  issues: readonly ModerationIssue[]
  /**
   * Called for each listed remark; when it gives undefined, the row names just the field.
   */
  sectionName?: (issue: ModerationIssue) => string | undefined
  onGo?: (issue: ModerationIssue) => void
}

export function ModerationNotice({ mod, issues, sectionName, onGo }: Props) {
  const isRestricted = mod?.verdict === 'restricted'
  // A restricted category is announced even without remarks, in the "warn" tone since nothing
  // blocks.
  if (!isRestricted && issues.length === 0) return null
  const blocking = issues.filter(({ severity }) => severity === 'block').length
  // Everything that does not block counts as advice. With 3 blocking out of 5, the heading names 3
  // to correct and 2 pieces of advice.
  const advice = issues.length - blocking
  return (
    <div className="le-note" data-tone={blocking ? 'bad' : 'warn'} role="status">
      {isRestricted && (
        <>
          <span className="ah-label">[ Обмежена категорія{mod.category && `: ${mod.category}`} ]</span>
          <p>{mod.text_rules || 'Тексти — без тверджень про здоровʼя і результат.'}</p>
        </>
      )}
      {issues.length > 0 && (
        <>
          <span className="ah-label">
            <TriangleAlert size={13} aria-hidden="true" />[{' '}
            {blocking ? `Перед публікацією виправте: ${blocking}` : 'Поради щодо текстів'}
            {blocking > 0 && advice > 0 && ` · порад: ${advice}`} ]
          </span>
          <ul className="le-list">
            {issues.slice(0, MOST_SHOWN).map((issue) => (
              <ModerationIssueRow
                key={`${issue.section_id} ${issue.field} ${issue.phrase}`}
                it={issue}
                sectionName={sectionName?.(issue)}
                onGo={onGo && (() => onGo(issue))}
              />
            ))}
          </ul>
          {issues.length > MOST_SHOWN && <p className="ah-hint">…і ще {issues.length - MOST_SHOWN}</p>}
        </>
      )}
    </div>
  )
}
