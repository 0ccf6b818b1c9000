/*
 * Serves the overview of all customer segments and the page of a single one, chosen by whether
 * findSegment knows the slug. Both are built from the same segment records. A segment names its
 * modules by slug, and modulesOf turns those into the records that ModuleBlock draws.
 */
import { modulesOf } from './content/modules'
import { findSegment, MARKETING_SEGMENTS, type MarketingSegment, segmentHref } from './content/segments'
import { CheckList, PillLink, SectionHead } from './frame/primitives'
import { ModuleBlock, OtherSegments, PageSection } from './marketing/blocks'
import { MarketingLayout, SignupButtons } from './marketing/MarketingLayout'
import { lowerFirstUnlessName } from './marketing/pageMeta'

/**
 * Each card gives a segment's pain beside its solutions and links to the segment's own page
 * through segmentHref, the helper that also gives that page its path.
 */
function AllSegments() {
  return (
    <MarketingLayout
      title="Для кого Kordyx — продавці маркетплейсів, кілька ФОПів, виробники, дропшипери, свій сайт"
      description="Як Kordyx допомагає продавцям Prom і Rozetka, власникам кількох ФОПів, виробникам, дропшиперам і магазинам зі своїм сайтом."
      path="/dlya-kogo"
      trail={[['Для кого']]}
    >
      <PageSection>
        <SectionHead as="h1" title="Для кого Kordyx" lead="Знайдіть свій сценарій: що болить і як це вирішує Kordyx." />
        <div className="site-stack">
          {MARKETING_SEGMENTS.map(({ slug, title, pain, solution }) => (
            <article key={slug} className="site-card side-by-side" data-roomy>
              <div className="module-words">
                <h2>{title}</h2>
                <p>{pain}</p>
                <PillLink href={segmentHref(slug)}>Докладно з відео</PillLink>
              </div>
              <CheckList items={solution} />
            </article>
          ))}
        </div>
      </PageSection>
    </MarketingLayout>
  )
}

/**
 * The solution list needs at least one item, because its first one ends the page's description.
 * Neither that item nor the short text should close with a full stop: the template adds one after
 * each, so "A" and "B" become "A. B.".
 */
function OneSegment({ segment: { slug, title, short, pain, solution, modules } }: { segment: MarketingSegment }) {
  // The section titled "Що саме ви отримаєте" has no children: it is the heading for the module
  // blocks that follow it as siblings. The list at the end leaves out the current segment by its
  // slug.
  return (
    <MarketingLayout
      title={`Kordyx для: ${title} — ${short}`}
      description={`${short}. ${solution[0]}.`}
      path={segmentHref(slug)}
      trail={[['Для кого', '/dlya-kogo'], [title]]}
    >
      <PageSection>
        <div className="site-stack">
          <SectionHead as="h1" align="left" title={`${title}: ${lowerFirstUnlessName(short)}`} />
          <div className="site-grid">
            <div className="site-card pain-card" data-roomy>
              <span className="site-eyebrow" data-tone="red">
                Знайомо?
              </span>
              <p>{pain}</p>
            </div>
            <div className="site-card" data-roomy>
              <span className="site-eyebrow" data-tone="lime">
                Як це вирішує Kordyx
              </span>
              <CheckList items={solution} />
            </div>
          </div>
          <SignupButtons center={false} />
        </div>
      </PageSection>
      <PageSection title="Що саме ви отримаєте" />
      {modulesOf(modules).map((module) => (
        <ModuleBlock key={module.slug} module={module} compact />
      ))}
      <PageSection title="Інші сценарії">
        <OtherSegments except={slug} />
      </PageSection>
    </MarketingLayout>
  )
}

export default function SegmentPage({ slug }: { slug?: string }) {
  const segment = findSegment(slug)
  // An address without a slug and one with an unknown slug need no separate handling: whatever
  // finds no segment gets the overview.
  return segment ? <OneSegment segment={segment} /> : <AllSegments />
}
