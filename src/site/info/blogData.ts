/*
 * Two hooks read the list of posts and one post by its id, both with the same options.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import '../siteContract'

const PUBLIC = { keepsSession: true }

export const useBlogPosts = () => useRead('/api/blog', PUBLIC)
export const useBlogPost = (id: number) => useRead(at('/api/blog/:id', { id }), PUBLIC)
