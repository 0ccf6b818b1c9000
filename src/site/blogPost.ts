export interface BlogPostRecord {
  id: number
  title: string
  /** In the list only. */
  excerpt?: string
  image_url?: string | null
  published_at?: string | null
  /** Plain text with line breaks; in the article only. */
  body?: string
}
