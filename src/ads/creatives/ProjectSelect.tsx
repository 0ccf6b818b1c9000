/*
 * Offers the products in a select and finds a product's name by its id. The chosen id travels as
 * text, with the empty string for none, so callers turn it into a number themselves.
 */
import { type AdProjectRecord, projectName } from '../adProject'

export function productNameIn(projects: readonly AdProjectRecord[], id: number): string {
  const project = projects.find((one) => one.id === id)
  // The list may still be loading or lack this product, so a general word stands in for the name.
  return project ? projectName(project) : 'Товар'
}

interface Props {
  projects: readonly AdProjectRecord[]
  /** What choosing none is called. */
  none: string
  value: string
  onChange: (project: string) => void
}
export const ProjectSelect = ({ projects, none, value, onChange }: Props) => (
  <select className="ah-input" aria-label="Товар" value={value} onChange={({ target }) => onChange(target.value)}>
    <option value="">{none}</option>
    {projects.map((project) => (
      <option key={project.id} value={project.id}>
        {projectName(project)}
      </option>
    ))}
  </select>
)
