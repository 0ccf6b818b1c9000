/*
 * Serves two pages from one component: the list of all modules, and the page of one module. The
 * slug decides which, through findModule. Both take their content from the same module records, so
 * a change to a record shows in both places.
 */
import { findModule, MARKETING_MODULES, type MarketingModule, moduleHref, moduleTabLabel } from './content/modules'
import { CheckList, SectionHead } from './frame/primitives'
import { TourVideo } from './frame/TourVideo'
import { MarketingFaq, ModuleBlock, ModuleIndexNav, PageSection, RelatedModules } from './marketing/blocks'
import { MarketingLayout, SignupButtons } from './marketing/MarketingLayout'

/**
 * Numbers the blocks from 1 by their place in MARKETING_MODULES, so reordering that list renumbers
 * them. The index above gets the same list and so names the same modules.
 */
function AllModules() {
  return (
    <MarketingLayout
      title="Можливості Kordyx — замовлення, накладні, склад, гроші, чати"
      description="Замовлення Prom, Rozetka, Епіцентру й Kasta в одному списку, накладні одним натиском, спільний склад, оплати, чати й аналітика."
      path="/mozhlyvosti"
      trail={[['Можливості']]}
    >
      <PageSection>
        <SectionHead
          as="h1"
          title="Можливості Kordyx"
          lead="Усі розділи на одній сторінці: гортайте або натисніть назву розділу вгорі."
        />
      </PageSection>
      <ModuleIndexNav list={MARKETING_MODULES} />
      {MARKETING_MODULES.map((module, at) => (
        <ModuleBlock key={module.slug} module={module} number={at + 1} />
      ))}
    </MarketingLayout>
  )
}

/**
 * The lead serves twice, as the text under the heading and as the page's description. A test in
 * content.test.ts therefore holds it to 60–120 characters with a full stop at the end. A module
 * without a video leaves its heading alone in the row.
 */
function OneModule({ module }: { module: MarketingModule }) {
  const { slug, title, lead, video, bullets, faq } = module
  return (
    <MarketingLayout
      title={`${title} — Kordyx`}
      description={lead}
      path={moduleHref(slug)}
      trail={[['Можливості', '/mozhlyvosti'], [moduleTabLabel(module)]]}
    >
      <PageSection>
        <div className="side-by-side">
          <div className="site-stack">
            <SectionHead as="h1" align="left" title={title} lead={lead} />
            <SignupButtons center={false} />
          </div>
          {video && <TourVideo name={video} label={title} />}
        </div>
      </PageSection>
      <PageSection>
        <div className="site-card module-words" data-roomy>
          <h2>Що є в розділі</h2>
          <CheckList items={bullets} columns={2} />
        </div>
      </PageSection>
      <MarketingFaq items={faq} />
      <RelatedModules slugs={MARKETING_MODULES.map((one) => one.slug).filter((other) => other !== slug)} />
    </MarketingLayout>
  )
}

export default function ModulePage({ slug }: { slug?: string }) {
  // A slug that finds nothing leads to the full list rather than to an error page.
  const module = findModule(slug)
  return module ? <OneModule module={module} /> : <AllModules />
}
