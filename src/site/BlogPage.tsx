/*
 * Shows the blog, either as a list of cards or as one article, inside the common `InfoPage` frame.
 * `BlogPage` picks between them by `postId`; each part loads its own data and leaves the waiting
 * and the failure to `Awaited`, whose button calls that part's `mutate` to load again. Links are
 * plain anchors to `/blog` and `/blog/<id>`.
 */
import { parseServerDate } from '@/core/time'
import type { BlogPostRecord } from './blogPost'
import { useBlogPost, useBlogPosts } from './info/blogData'
import { InfoPage } from './info/InfoPage'

/**
 * A date that does not parse into anything leaves the `time` element empty instead of breaking the
 * page.
 */
const PublishedOn = ({ post }: { post: BlogPostRecord }) => (
  <time>
    {parseServerDate(post.published_at)?.toLocaleDateString('uk-UA', {
      day: 'numeric',
      month: 'long',
      year: 'numeric',
    })}
  </time>
)

/**
 * No failure means still loading, so callers render this only while they have no data.
 */
function Awaited({ failure, onRetry }: { failure?: string; onRetry: () => void }) {
  if (!failure) return <p role="status">Завантаження…</p>
  return (
    <p role="alert">
      {failure}
      <button type="button" className="info-button" onClick={onRetry}>
        Спробувати ще раз
      </button>
    </p>
  )
}

function PostList() {
  // Once there is data the list stays on screen even if a later load fails, because `Awaited`
  // depends on `data` being absent.
  const { data, error, mutate } = useBlogPosts()
  const posts = data?.items ?? []
  return (
    <main>
      <h1>Блог Kordyx</h1>
      <p>Про торгівлю на маркетплейсах, автоматизацію, Нову Пошту й можливості Kordyx.</p>
      {!data && <Awaited failure={error && 'Не вдалося завантажити статті.'} onRetry={() => mutate()} />}
      {data && posts.length === 0 && <p>Статей поки немає.</p>}
      {posts.map((post) => (
        <a key={post.id} className="blog-card" href={`/blog/${post.id}`}>
          {post.image_url && <img src={post.image_url} alt="" width={96} height={96} />}
          <div>
            <h2>{post.title}</h2>
            <p>{post.excerpt}</p>
            <PublishedOn post={post} />
          </div>
        </a>
      ))}
    </main>
  )
}

function Post({ id }: { id: number }) {
  const { data: post, error, mutate } = useBlogPost(id)
  // Must come before the check for `post`: a missing article would otherwise offer a retry.
  if (error?.status === 404) return <h1>Статтю не знайдено</h1>
  if (!post) return <Awaited failure={error && 'Не вдалося завантажити статтю.'} onRetry={() => mutate()} />
  // `post.body` goes in as a React child, not as HTML, so tags inside a string would appear as
  // plain text.
  return (
    <article>
      <h1>{post.title}</h1>
      <PublishedOn post={post} />
      {post.image_url && <img className="blog-cover" src={post.image_url} alt="" />}
      <div className="blog-body">{post.body}</div>
    </article>
  )
}

export default function BlogPage({ postId }: { postId: number | null }) {
  return (
    <InfoPage>
      <nav className="blog-bar">
        <a href="/">kordyx</a>
        <a href="/blog">Блог</a>
        <a href="/">Спробувати →</a>
      </nav>
      {postId === null ? (
        <PostList />
      ) : (
        <main>
          <p>
            <a href="/blog">← Усі статті</a>
          </p>
          <Post id={postId} />
        </main>
      )}
    </InfoPage>
  )
}
