/*
 * Describes one integration: the pain it removes, what the seller gets, the steps to connect it,
 * questions, and others of its group. Everything comes from the entry that findIntegration returns
 * for the slug. A slug without connecting steps falls back to the whole catalogue, so such an
 * address still shows something useful.
 */
import { SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { ACTIVE_INTEGRATIONS, findIntegration } from './content/integrations'
import { NEW_TAB } from './content/links'
import { intIcon } from './content/logos'
import { CheckList, OnwardLink, PartnerLogo, SectionHead } from './frame/primitives'
import IntegrationsCatalogPage from './IntegrationsCatalogPage'
import { MarketingFaq, PageSection } from './marketing/blocks'
import { IntegrationChips } from './marketing/IntegrationChip'
import { MarketingLayout, SignupButtons } from './marketing/MarketingLayout'
import { lowerFirstUnlessName } from './marketing/pageMeta'

export default function IntegrationPage({ slug }: { slug: string }) {
  const entry = findIntegration(slug)
  // Covers both an unknown slug and an entry that has no steps. The catalogue brings its own
  // layout with the path /integrations. An empty list of steps would still pass, since an empty
  // array is truthy.
  if (!entry?.how) return <IntegrationsCatalogPage />
  // An entry may leave out what it gives; the default hands CheckList an empty list in place of
  // undefined.
  const { n, note, group, pain, what = [], how, faq } = entry
  // The page's own integration is left out by its slug. If nothing else shares the group, the
  // closing section is not drawn at all, rather than left as a bare heading.
  const neighbours = ACTIVE_INTEGRATIONS.filter((one) => one.group === group && one.slug !== slug)
  // The note goes on after a colon in the title, so its first letter is lowered unless it opens
  // with a name: "Віртуальна АТС" becomes "віртуальна АТС", while "SMS покупцям" stays.
  return (
    <MarketingLayout
      title={`${n} і Kordyx: ${lowerFirstUnlessName(note)}`}
      description={`${pain} Як підключити ${n} до Kordyx.`}
      path={`/integrations/${slug}`}
      trail={[['Інтеграції', '/integrations'], [n]]}
    >
      <PageSection>
        <div className="site-stack">
          <div className="integration-head">
            <PartnerLogo src={intIcon(entry)} size={52} />
            <SectionHead as="h1" align="left" title={`${n} і Kordyx`} lead={`${note} · ${group}`} />
          </div>
          <div className="site-card integration-facts" data-roomy>
            <div>
              <h2 className="site-eyebrow" data-tone="red">
                Без Kordyx
              </h2>
              <p>{pain}</p>
            </div>
            <div>
              <h2 className="site-eyebrow" data-tone="lime">
                Що ви отримаєте
              </h2>
              <CheckList items={what} small />
            </div>
            <div>
              <h2 className="site-eyebrow">Як підключити</h2>
              <div>
                <ol>
                  {how.map((step) => (
                    <li key={step}>{step}</li>
                  ))}
                </ol>
                <p className="site-text">
                  Не виходить — напишіть у{' '}
                  <a href={SUPPORT_BOT_CHAT} {...NEW_TAB}>
                    підтримку в Telegram
                  </a>
                  , підключимо разом.
                </p>
              </div>
            </div>
          </div>
          <SignupButtons center={false} />
        </div>
      </PageSection>
      <MarketingFaq items={faq} />
      {neighbours.length > 0 && (
        <PageSection title={`Ще в групі «${group}»`}>
          <IntegrationChips items={neighbours} />
          <OnwardLink href="/integrations">Усі інтеграції</OnwardLink>
        </PageSection>
      )}
    </MarketingLayout>
  )
}
