/*
 * Describes the ads requests twice over: as types, and as values for fields that an answer may
 * leave out. The types are merged into the shared Contract under a key of method and path, and
 * declareGaps registers the values under the same keys. Records that occur in several answers have
 * their values in one constant, so a list and a single record are filled alike. The types vanish
 * at build time but declareGaps is a call, so this module has to be loaded for the values to
 * count.
 */
import { declareGaps, type Gaps, orNamed, orNull } from '@/core/api/contract'
import type {
  AdCandidateRecord,
  AdModerationRecord,
  AdProjectRecord,
  AdSettingsRecord,
  ModerationIssue,
} from './adProject'
import type {
  AdCalcResult,
  AdCampaignItemRecord,
  AdCampaignRecord,
  AdResultFigures,
  AdResultsReport,
  AdSetChange,
  AdTexts,
  CalcInput,
  CampaignBody,
  CampaignStatus,
  WrittenTexts,
} from './campaign'
import type { CreativeRecord } from './creative'
import type {
  BriefState,
  Choice,
  CreativeJobList,
  CreativeJobRecord,
  JobOrders,
  MotionAngle,
  MotionBrief,
  MotionOptions,
  MotionResearch,
  StyleSample,
} from './generation'
import type { AdsHubOverviewRecord, AdsHubProductPage } from './hubRecords'
import type {
  GeneratedDraft,
  LandingConfig,
  LandingState,
  LandingTemplate,
  LandingTemplateSchema,
  Publication,
  SavedDraft,
} from './landingConfig'

/**
 * Joined to the bodies of requests made for one project. In JSON the id is a number; in a query or
 * a form it is text, so those spell it out themselves.
 */
interface OfProject {
  project_id: number
}
/**
 * The entries are unknown on purpose of use: a caller can tell whether jobs came back and how
 * many, but reads their state from the jobs list. The field may be null or absent.
 */
interface StartedJobs {
  jobs?: unknown[] | null
}

declare module '@/core/api/contract' {
  // A route typed as plain object promises nothing about its body or answer, and one without an
  // answer gives callers nothing to read. Saving the settings sends the whole record but may get
  // back a part of it, so the answer can't replace the record on screen without being merged.
  interface Contract {
    'GET /api/ads/projects': { answer: { items: AdProjectRecord[] } }
    'GET /api/ads/projects/:id': { answer: AdProjectRecord }
    'POST /api/ads/projects': {
      /**
       * The id alone does not name a product: the marketplace goes with it, as in
       * AdCandidateRecord.
       */
      body: { product_marketplace: string; product_id: number }
      answer: AdProjectRecord
    }
    'DELETE /api/ads/projects/:id': object
    'GET /api/ads/products': { query: { q: string }; answer: { items: AdCandidateRecord[] } }
    'GET /api/ads/templates': { answer: { items: LandingTemplate[]; schema?: LandingTemplateSchema } }
    'GET /api/ads/settings': { answer: AdSettingsRecord }
    'PUT /api/ads/settings': { body: AdSettingsRecord; answer: Partial<AdSettingsRecord> }
    'GET /api/ads/projects/:id/landing': { answer: LandingState }
    'PUT /api/ads/projects/:id/landing/draft': { body: { config: LandingConfig }; answer: SavedDraft }
    'POST /api/ads/projects/:id/landing/generate': { body: { template?: string }; answer: GeneratedDraft }
    'POST /api/ads/projects/:id/landing/publish': { answer: Publication }

    'GET /api/adshub/overview': { query: { days: number }; answer: AdsHubOverviewRecord }
    'GET /api/adshub/results': { query: { days: number }; answer: AdResultsReport }
    'GET /api/adshub/products': { query: Record<string, string>; answer: AdsHubProductPage }

    'GET /api/adshub/campaigns': { answer: { items: AdCampaignRecord[]; updated_at: string } }
    'POST /api/adshub/campaigns': { body: CampaignBody; answer: AdCampaignRecord }
    'PUT /api/adshub/campaigns/:id': { body: CampaignBody; answer: AdCampaignRecord }
    'PATCH /api/adshub/campaigns/:id': { body: { status: CampaignStatus } }
    'DELETE /api/adshub/campaigns/:id': object
    'PATCH /api/adshub/campaigns/items/:id': { body: AdSetChange }
    'POST /api/adshub/campaigns/items/:id/spend': { body: { amount: number } }
    'POST /api/adshub/calc': { body: OfProject & CalcInput & { creatives: number }; answer: AdCalcResult }
    'POST /api/adshub/campaigns/texts': { body: OfProject; answer: WrittenTexts }
    'POST /api/adshub/campaigns/texts/check': {
      /**
       * Takes the texts as they stand in the form, so they can be checked before the campaign is
       * saved. An issue may name its place in them, such as "primary.0" for the first primary
       * text.
       */
      body: OfProject & { texts: AdTexts }
      answer: { issues: ModerationIssue[] }
    }

    'GET /api/adshub/creatives': {
      /**
       * Project and kind may be left out, while archived must be sent, and as a number.
       */
      query: { archived: number; project_id?: string; kind?: string }
      answer: { items: CreativeRecord[] }
    }
    'PATCH /api/adshub/creatives/:id': { body: Partial<Pick<CreativeRecord, 'title' | 'project_id' | 'archived'>> }
    /** With the file, in a form. */
    'POST /api/adshub/creatives/upload': {
      /**
       * The file itself is not part of this type. The project id is text here because form fields
       * carry text.
       */
      body: { title: string; project_id?: string }
      answer: CreativeRecord
    }
    'GET /api/adshub/creatives/jobs': { answer: CreativeJobList }
    'GET /api/adshub/creatives/posters/styles': { answer: { styles: StyleSample[]; sizes: Choice[] } }
    'GET /api/adshub/creatives/motion/styles': { answer: { styles: StyleSample[] } }
    'GET /api/adshub/creatives/motion/options': { query: { project_id: string }; answer: MotionOptions }
    'POST /api/adshub/creatives/generate': { body: OfProject & JobOrders['generate']; answer: StartedJobs }
    'POST /api/adshub/creatives/posters': { body: OfProject & JobOrders['posters']; answer: StartedJobs }
    'POST /api/adshub/creatives/motion': { body: OfProject & JobOrders['motion']; answer: StartedJobs }
    'POST /api/adshub/creatives/motion/brief/prefill': { body: OfProject; answer: BriefState }
    'POST /api/adshub/creatives/motion/angles': {
      /**
       * The brief goes along in full, so the angles follow what is on the form and not what was
       * last stored.
       */
      body: OfProject & { brief: MotionBrief; exclude: string[] }
      answer: { angles: MotionAngle[]; used_ai: boolean }
    }
  }
}

/**
 * Has no verdict, because a missing one can't be guessed for a project. The products list adds its
 * own, 'allowed', by spreading this constant; satisfies keeps the exact type which that needs.
 */
const MODERATION = { category: '', reason: '', reasons: [], text_rules: '' } satisfies Gaps<AdModerationRecord>
/**
 * The project's id and the landing's slug are absent: no value could take their place. A landing
 * may be null as a whole, which means that the product has no page yet, and orNull keeps that
 * apart from a landing with missing fields.
 */
const PROJECT: Gaps<AdProjectRecord> = {
  product: { name: '', sku: '', price: null, image: '' },
  orders: 0,
  landing: orNull({ template: '', preview_url: '', published_at: null, disabled_by_admin: false }),
  moderation: orNull(MODERATION),
}
/**
 * Empty text is a working value here, as an empty field hides its line on the landings. The
 * landing route uses the same constant for the settings it brings along.
 */
const SETTINGS: Gaps<AdSettingsRecord> = { meta_pixel_id: '', landing_phone: '', ship_cutoff: '', warranty_text: '' }
/** A first draft may have no blocks yet. */
const CONFIG: Gaps<LandingConfig> = { theme: {}, brand: '', photos: [], sections: [] }
/**
 * A null project_id stands for a creative that belongs to no project. The same values serve the
 * creatives list, the ad sets and the results.
 */
const CREATIVE: Gaps<CreativeRecord> = { title: '', thumb_url: '', project_id: null, in_campaign: false }

/**
 * Spend starts at 0 but cpo, target and profit at null: nothing spent is a fact, while a cost per
 * order without orders can't be worked out. Keep to null for such figures, or a screen would show
 * a zero as if it had been measured.
 */
const AD_SET: Gaps<AdCampaignItemRecord> = {
  creative: orNull(CREATIVE),
  daily_budget: 0,
  spend: 0,
  spend_uah: 0,
  spend_today: 0,
  first_spend: '',
  cpo: null,
  target: null,
  profit_uah: null,
  series: [],
  verdict: { hint: '' },
}
/**
 * The one entry in items gives the values for an ad set in the list; it does not mean that a
 * campaign without ad sets gets one. The text lists are empty instead of absent, so they can be
 * gone through without a check.
 */
const CAMPAIGN: Gaps<AdCampaignRecord> = {
  project: orNull({ name: '', landing_preview: false }),
  items: [AD_SET],
  totals: { target: null },
  texts: { primary: [], headlines: [], descriptions: [] },
  calc: {},
  pixel_id: '',
}
/**
 * Counts and spend fall back to 0, results that need further data to null. The results route
 * spreads these into its rows and uses them whole for the totals, so a figure added here reaches
 * both.
 */
const FIGURES = {
  spend_usd: 0,
  spend_uah: 0,
  revenue_uah: null,
  profit_uah: null,
  cpo_usd: null,
  roas: null,
  orders: 0,
  delivered: 0,
  refused: 0,
  in_transit: 0,
  canceled: 0,
} satisfies Gaps<AdResultFigures>

/**
 * Shared by a job's brief and by the motion options, where the whole record may also be null.
 */
const RESEARCH: Gaps<MotionResearch> = { mode: '', sources: [], used: [], rejected: [], avoid: [], questions: [] }
/**
 * One shape covers the different kinds of job, so much of it is empty for a given one: the labels
 * are blank, the lists have no entries, and angle, concept and brief may be null. The id and
 * status are not listed and have no fallback here.
 */
const JOB: Gaps<CreativeJobRecord> = {
  queue_pos: 0,
  progress: 0,
  error: '',
  template_label: '',
  voice_label: '',
  styles_label: '',
  sizes_label: '',
  count: 0,
  angle: orNull({ title: '' }),
  result_creative_ids: [],
  concept: orNull({ big_idea: '', hook_screen: '', emotional_core: '' }),
  concepts: [],
  script: { lines: [] },
  brief: orNull(RESEARCH),
}
/**
 * Used both for the angles kept in a brief and for newly asked ones, so the two can be drawn by
 * the same code.
 */
const ANGLE: Gaps<MotionAngle> = { kind_label: '', title: '', hook_screen: '', beats: [], template_label: '' }
/**
 * The prefill route answers with this record itself, and the motion options carry it as
 * client_brief, where it may be null. A null angle_id means that no angle has been chosen.
 */
const BRIEF: Gaps<BriefState> = {
  brief: orNull({ ai_suggested: [] }),
  options: orNull({ buyer: [], situation: [], pain: [], benefit: [], proof: [], offer: [], mood: [], format: [] }),
  format_recommended: orNull({ label: '', reason: '' }),
  angles: [ANGLE],
  angle_id: null,
}

// The keys must match those of the contract above. A single entry in a list describes its items: a
// project that arrives without orders has 0 here, which the totals can add up. An empty list says
// nothing about its items. Some values are working figures and not blanks, such as a
// buyout_default of 0.8 and a motion_day_limit of 5, so changing them changes what is shown when
// the answer lacks them.
declareGaps({
  'GET /api/ads/projects': { items: [PROJECT] },
  'GET /api/ads/projects/:id': PROJECT,
  'POST /api/ads/projects': PROJECT,
  'GET /api/ads/products': { items: [{ sku: '', qty: 0, image: '', moderation: orNull(MODERATION) }] },
  'GET /api/ads/templates': { items: [{ key: orNamed('id', ''), description: '', niches: [] }] },
  'GET /api/ads/settings': SETTINGS,
  'GET /api/ads/projects/:id/landing': {
    product: { name: '', price: null, old_price: null },
    settings: SETTINGS,
    public_url: null,
    published_at: null,
    draft_config: orNull(CONFIG),
    config: orNull(CONFIG),
    draft_saved: false,
    preview_url: '',
    moderation: orNull(MODERATION),
    moderation_warnings: [],
  },
  'GET /api/adshub/overview': {
    spend_usd: 0,
    spend_manual: 0,
    orders: 0,
    in_progress: 0,
    delivered: 0,
    refused_returned: 0,
    buyout_pct: null,
    profit: null,
    cost_per_order_usd: null,
    roas: null,
    next_steps: [],
    pixel_id: '',
    landings_published: 0,
    creatives: 0,
    top_landings: [{ image: '', name: '', sku: '', orders: 0, delivered: 0, revenue: null }],
  },
  'GET /api/adshub/results': {
    items: [
      {
        ...FIGURES,
        creative: CREATIVE,
        product: orNull({ name: '' }),
        campaign: orNull({ name: '' }),
        target_usd: null,
        verdict: { hint: '' },
      },
    ],
    totals: orNull(FIGURES),
  },
  'GET /api/adshub/products': {
    items: [
      {
        sku: '',
        image: '',
        marketplaces: [],
        cost: null,
        cost_source: '',
        margin_uah: null,
        margin_pct: null,
        buyout_pct: null,
        buyout_source: '',
        buyout_finished: 0,
        max_cpa_uah: null,
        moderation: { ...MODERATION, verdict: 'allowed' },
      },
    ],
    total: null,
    has_more: false,
    buyout_default: 0.8,
  },
  'GET /api/adshub/campaigns': { items: [CAMPAIGN] },
  'POST /api/adshub/campaigns': CAMPAIGN,
  'PUT /api/adshub/campaigns/:id': CAMPAIGN,
  'POST /api/adshub/calc': {
    cost_uah: null,
    cost_source: '',
    buyout_source: '',
    buyout_finished: 0,
    max_cpa_uah: null,
    max_cpa_usd: null,
    formula: '',
  },
  'POST /api/adshub/campaigns/texts': { texts: { primary: [], headlines: [], descriptions: [] }, issues: [] },
  'POST /api/adshub/campaigns/texts/check': { issues: [] },
  'GET /api/adshub/creatives': { items: [CREATIVE] },
  'GET /api/adshub/creatives/jobs': { items: [JOB], motion_day_used: 0, motion_day_limit: 5 },
  'GET /api/adshub/creatives/posters/styles': { styles: [], sizes: [] },
  'GET /api/adshub/creatives/motion/styles': { styles: [] },
  'GET /api/adshub/creatives/motion/options': {
    templates: [],
    voices: [],
    price: null,
    old_price: null,
    brief: orNull(RESEARCH),
    client_brief: orNull(BRIEF),
  },
  'POST /api/adshub/creatives/motion/brief/prefill': BRIEF,
  'POST /api/adshub/creatives/motion/angles': { angles: [ANGLE], used_ai: false },
})
