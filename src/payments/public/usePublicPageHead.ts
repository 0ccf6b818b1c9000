import { useEffect } from 'react'
import { injectFirstCss } from '@/ui_kit/firstCss'

const BACKDROP = '#111116'

function describePage(description: string) {
  let meta = document.querySelector<HTMLMetaElement>('meta[name="description"]')
  if (!meta) {
    meta = document.createElement('meta')
    meta.name = 'description'
    document.head.append(meta)
  }
  meta.content = description
}

/** Names the page, and keeps what a phone shows beyond its edges as dark as the page itself. */
export function usePublicPageHead(title?: string, description?: string) {
  useEffect(() => {
    injectFirstCss()
    if (title) document.title = title
    if (description) describePage(description)
    const root = document.documentElement.style
    const body = document.body.style
    const before = { root: root.background, body: body.background, overscroll: root.overscrollBehaviorY }
    root.background = BACKDROP
    body.background = BACKDROP
    root.overscrollBehaviorY = 'none'
    return () => {
      root.background = before.root
      body.background = before.body
      root.overscrollBehaviorY = before.overscroll
    }
  }, [title, description])
}
