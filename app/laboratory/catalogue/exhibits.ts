import './accents.css'
import type { LabExhibitId } from '@/foundation/overlays/useLaboratoryOverlay'

export type LabExhibitStatus = 'live' | 'beta' | 'concept'

export interface LabExhibit {
  id: LabExhibitId
  status: LabExhibitStatus
  icon: string
  /** Null while the exhibit has no page. */
  route: string | null
  /** A class of `accents.css`. */
  accent: string
}

export const LAB_EXHIBITS: readonly LabExhibit[] = [
  {
    id: 'council',
    status: 'live',
    icon: 'icon-[solar--users-group-rounded-linear]',
    route: '/laboratory/council',
    accent: 'lab-violet',
  },
  {
    id: 'research',
    status: 'beta',
    icon: 'icon-[solar--magnifier-zoom-in-linear]',
    route: '/laboratory/agentic-research',
    accent: 'lab-sky',
  },
  { id: 'canvas', status: 'concept', icon: 'icon-[solar--palette-linear]', route: null, accent: 'lab-amber' },
  { id: 'parallel', status: 'concept', icon: 'icon-[solar--widget-linear]', route: null, accent: 'lab-teal' },
]

export const LAB_STATUS_STYLES: Record<LabExhibitStatus, string> = {
  live: 'lab-emerald',
  beta: 'lab-sky',
  concept: 'lab-muted',
}

export const labExhibit = (id: LabExhibitId) =>
  LAB_EXHIBITS.find((exhibit) => exhibit.id === id) ?? LAB_EXHIBITS[0]!
