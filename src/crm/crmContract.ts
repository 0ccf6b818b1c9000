import { declareGaps, type Gaps } from '@/core/api/contract'
import type { CustomerDetail, CustomerList, CustomerRecord, CustomerStatsSummary, Lifecycle } from './customer'
import type { PipelineCardRecord, PipelineRecord, PipelineStageRecord, StageSettings } from './pipeline'
import type { TaskCountsRecord, TaskLink, TaskPriority, TaskRecord, TeamMentionRecord } from './task'
import type { TimelinePage } from './timeline'

interface CustomersQuery {
  q?: string
  repeat_only?: boolean
  marketplace?: string
  lifecycle?: Lifecycle
  preset_tag?: string
}
export interface TaskFields {
  title: string
  description?: string | null
  priority?: TaskPriority
  due_at?: string | null
}
export type BulkChannel = 'sms' | 'viber_sms'
type DealFields = Pick<PipelineCardRecord, 'title' | 'description' | 'value_uah'>

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/customers': {
      query: CustomersQuery & { sort?: string; order?: 'asc' | 'desc'; limit: number; offset?: number }
      answer: CustomerList
    }
    'GET /api/export/customers': { query: CustomersQuery; answer: Blob }
    'GET /api/customers/stats/summary': { answer: CustomerStatsSummary }
    'GET /api/customers/:id': { answer: CustomerDetail }
    /** Notes and tags are each saved whole. */
    'PATCH /api/customers/:id': { body: { notes?: string; tags?: string[] }; answer: Partial<CustomerDetail> }
    'GET /api/customers/:id/timeline': { query: { limit: number; before?: string }; answer: TimelinePage }
    'POST /api/sms/bulk-send': {
      body: { channel: BulkChannel; messages: { phone: string; text: string }[] }
      answer: { sent?: number; failed?: number }
    }

    'GET /api/tasks': {
      query: {
        status: 'open' | 'done' | 'all'
        due?: 'overdue' | 'today' | 'week'
        include_subtasks?: boolean
        limit?: number
      }
      answer: { items: TaskRecord[] }
    }
    'GET /api/tasks/counts': { answer: TaskCountsRecord }
    'GET /api/tasks/:id': { answer: TaskRecord }
    'POST /api/tasks': { body: TaskFields & Partial<TaskLink> & { parent_task_id?: number }; answer: TaskRecord }
    'PATCH /api/tasks/:id': { body: Partial<TaskFields> & { completed?: boolean }; answer: TaskRecord }
    'DELETE /api/tasks/:id': object
    'POST /api/tasks/:id/checklist/add': { body: { text: string }; answer: TaskRecord }
    'POST /api/tasks/:id/checklist/toggle': { body: { item_id: number | string; done: boolean }; answer: TaskRecord }
    'DELETE /api/tasks/:id/checklist/:item': { answer: TaskRecord }
    'GET /api/team/mentions': { answer: { items: TeamMentionRecord[] } }

    'GET /api/pipelines': { answer: { items: PipelineRecord[] } }
    'GET /api/pipelines/:id': { answer: { stages: PipelineStageRecord[] } }
    'POST /api/pipelines/:id/stages': { body: StageSettings }
    'PATCH /api/pipelines/stages/:id': { body: StageSettings }
    'DELETE /api/pipelines/stages/:id': { query: { move_cards_to_stage_id?: number } }
    'POST /api/pipelines/cards': {
      body: Partial<PipelineCardRecord> & { pipeline_id: number; stage_id: number; title: string }
    }
    'PATCH /api/pipelines/cards/:id': { body: Partial<DealFields> & { stage_id: number; position?: number } }
    'DELETE /api/pipelines/cards/:id': object
  }
}

const BUYER: Gaps<CustomerRecord> = {
  name: '',
  phone: '',
  phone_normalized: '',
  tags: [],
  marketplace_sources: [],
  total_orders: 0,
  last_order_at: null,
}
const DEAL: Gaps<PipelineCardRecord> = {
  title: '',
  description: null,
  value_uah: null,
  order_id: null,
  order_marketplace: null,
  customer_id: null,
  due_at: null,
  assignee_label: null,
  closed_at: null,
}
const TASK: Gaps<TaskRecord> = {
  title: '',
  description: null,
  priority: 'normal',
  due_at: null,
  completed_at: null,
  linked_type: null,
  linked_id: null,
  linked_label: null,
  parent_task_id: null,
  assignee_label: null,
}

declareGaps({
  'GET /api/customers': { items: [BUYER], total: 0 },
  'GET /api/customers/stats/summary': {
    total_customers: 0,
    repeat_customers: 0,
    total_orders: 0,
    repeat_pct: 0,
    lifecycle_counts: {},
    preset_tag_counts: {},
  },
  'GET /api/customers/:id': {
    ...BUYER,
    first_order_at: null,
    notes: '',
    activity_by_month: [],
    orders: [{ date_created: '', preview_images: [], items_count: 0, price: 0 }],
  },
  'GET /api/customers/:id/timeline': { items: [], next_before: null },
  'GET /api/tasks': { items: [TASK] },
  'GET /api/tasks/counts': { open: 0, overdue: 0, today: 0, week: 0 },
  'GET /api/tasks/:id': TASK,
  'GET /api/team/mentions': { items: [] },
  'GET /api/pipelines': { items: [] },
  'GET /api/pipelines/:id': {
    stages: [{ name: '', color: '', is_won: false, is_lost: false, cards_count: 0, cards_value_uah: 0, cards: [DEAL] }],
  },
})
