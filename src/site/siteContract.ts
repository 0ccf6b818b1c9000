import type { BlogPostRecord } from './blogPost'

export interface ContactRequest {
  name: string
  email: string
  phone: string
  message: string
}

declare module '@/core/api/contract' {
  interface Contract {
    // Everybody may ask these.
    'GET /api/blog': { answer: { items?: BlogPostRecord[] } }
    'GET /api/blog/:id': { answer: BlogPostRecord }
    'POST /api/contact': { body: ContactRequest }
    /** Of an Instagram account's data, by the code that Meta has shown. */
    'GET /api/instagram/data-deletion/status': {
      query: { code: string }
      answer: { status: string; created_at?: string }
    }
  }
}
