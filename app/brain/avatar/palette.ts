import { seedHash } from './seedHash'

export interface BrainPalette {
  stops: [string, string, string]
  glowA: string
  glowB: string
}

const PALETTES: BrainPalette[] = [
  {
    stops: ['#4ade80', '#a78bfa', '#f472b6'],
    glowA: 'rgba(74, 222, 128, 0.35)',
    glowB: 'rgba(167, 139, 250, 0.2)',
  },
  {
    stops: ['#c4b5fd', '#e879f9', '#f9a8d4'],
    glowA: 'rgba(196, 181, 253, 0.35)',
    glowB: 'rgba(232, 121, 249, 0.2)',
  },
  {
    stops: ['#f9a8d4', '#f472b6', '#fb923c'],
    glowA: 'rgba(244, 114, 182, 0.35)',
    glowB: 'rgba(251, 146, 60, 0.2)',
  },
  {
    stops: ['#34d399', '#2dd4bf', '#22d3ee'],
    glowA: 'rgba(52, 211, 153, 0.35)',
    glowB: 'rgba(45, 212, 191, 0.2)',
  },
  {
    stops: ['#22d3ee', '#38bdf8', '#67e8f9'],
    glowA: 'rgba(34, 211, 238, 0.35)',
    glowB: 'rgba(56, 189, 248, 0.2)',
  },
  {
    stops: ['#67e8f9', '#e0f2fe', '#f0fdf4'],
    glowA: 'rgba(103, 232, 249, 0.35)',
    glowB: 'rgba(224, 242, 254, 0.15)',
  },
  {
    stops: ['#2dd4bf', '#3b82f6', '#1d4ed8'],
    glowA: 'rgba(45, 212, 191, 0.35)',
    glowB: 'rgba(59, 130, 246, 0.25)',
  },
  {
    stops: ['#818cf8', '#3b82f6', '#2563eb'],
    glowA: 'rgba(129, 140, 248, 0.35)',
    glowB: 'rgba(59, 130, 246, 0.25)',
  },
  {
    stops: ['#60a5fa', '#3b82f6', '#93c5fd'],
    glowA: 'rgba(96, 165, 250, 0.35)',
    glowB: 'rgba(59, 130, 246, 0.25)',
  },
]

export const brainAvatarPalette = (seed: string): BrainPalette => PALETTES[seedHash(seed) % PALETTES.length]!

export const brainAvatarGradient = ({ stops: [first, middle, last] }: BrainPalette) =>
  `linear-gradient(135deg, ${first} 0%, ${middle} 50%, ${last} 100%)`
