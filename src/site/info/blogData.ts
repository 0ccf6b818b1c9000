import { useRead } from '@/core/api/reads'
import type { BlogPostRecord } from '../blogPost'

const PUBLIC = { keepsSession: true }

export const useBlogPosts = () => useRead<{ items?: BlogPostRecord[] }>('/api/blog', PUBLIC)
export const useBlogPost = (id: number) => useRead<BlogPostRecord>(`/api/blog/${id}`, PUBLIC)
