/** Wide windows zoom the page: boxes are measured in the window's pixels, and placed in the page's own. */
const pageZoom = () => document.body.currentCSSZoom || 1

export const pageHeight = () => innerHeight / pageZoom()

export function pageBox(element: Element) {
  const { left, right, top, height } = element.getBoundingClientRect()
  const zoom = pageZoom()
  return { left: left / zoom, right: right / zoom, top: top / zoom, height: height / zoom }
}
export type PageBox = ReturnType<typeof pageBox>
