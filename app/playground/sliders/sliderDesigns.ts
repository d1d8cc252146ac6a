/*
 * Lists the slider designs of the playground as plain data, so that a page can show them without
 * knowing their components. Each entry pairs a Vue component with the props to bind to it and the
 * value to start from, and the name and tagline are text to show beside it. The array order is the
 * order a consumer gets when it iterates. Nothing here renders or holds state: changing a design's
 * demo means editing its entry, and adding one means an import plus an entry.
 */
import type { Component } from 'vue'
import SliderBorealis from '@/visuals/sliders/SliderBorealis.vue'
import FancySlider from './FancySlider.vue'
import SliderBloom from './skins/SliderBloom.vue'
import SliderComet from './skins/SliderComet.vue'
import SliderEclipse from './skins/SliderEclipse.vue'
import SliderFrost from './skins/SliderFrost.vue'
import SliderNova from './skins/SliderNova.vue'
import SliderPrism from './skins/SliderPrism.vue'
import SliderPulse from './skins/SliderPulse.vue'
import SliderVolt from './skins/SliderVolt.vue'

/**
 * One component may back several entries, as FancySlider does with two palettes, so the component
 * can't serve as a key; the names are what differ.
 */
export interface SliderDesign {
  name: string
  tagline: string
  /**
   * Holds the component definition itself, not its name. Vue warns when a component definition is
   * made deeply reactive, so keep this list out of `ref` or `reactive`, or mark it raw.
   */
  component: Component
  /**
   * Typed as a bare object, so the compiler doesn't check the keys against the component's own
   * props. A misspelt prop compiles here and shows only when the slider runs.
   */
  props: object
  /**
   * The starting value is kept apart from the props because the user changes it, while the props
   * stay as written.
   */
  initial: number
}

export const SLIDER_DESIGNS: SliderDesign[] = [
  {
    name: 'Aurora',
    tagline: 'Shimmering gradient, tier labels, spinning halo, sparks and confetti at max.',
    component: FancySlider,
    props: { label: 'Reasoning effort', palette: 'aurora' },
    initial: 50,
  },
  {
    name: 'Ember',
    tagline: 'The Aurora design in its warm palette, with custom tier names.',
    component: FancySlider,
    props: {
      label: 'Creativity',
      palette: 'ember',
      tiers: ['Precise', 'Grounded', 'Playful', 'Wild', 'Unhinged'],
    },
    initial: 30,
  },
  {
    name: 'Comet',
    tagline: 'A comet crossing deep space, tail out while dragging; a twinkling starfield at max.',
    component: SliderComet,
    props: { label: 'Warp factor' },
    initial: 60,
  },
  {
    name: 'Nova',
    tagline: 'A sun charging toward supernova — spinning rays, shockwave rings, and a light burst at max.',
    component: SliderNova,
    props: { label: 'Luminosity' },
    initial: 55,
  },
  {
    name: 'Borealis',
    tagline: 'Northern lights over an arctic night; the full curtain dances above the track at max.',
    component: SliderBorealis,
    props: { label: 'Solar activity' },
    initial: 45,
  },
  {
    name: 'Eclipse',
    tagline: 'Slide the moon across the sun — daylight fades until totality: corona, diamond ring, stars.',
    component: SliderEclipse,
    props: { label: 'Coverage' },
    initial: 40,
  },
  {
    name: 'Prism',
    tagline: 'Holographic oil-slick fill with cycling hues; refracted rainbow beams fan out at max.',
    component: SliderPrism,
    props: { label: 'Refraction' },
    initial: 50,
  },
  {
    name: 'Volt',
    tagline: 'Segmented neon VU meter with a digital readout; overload strobe and glitch at max.',
    component: SliderVolt,
    props: { label: 'Power' },
    initial: 42,
  },
  {
    name: 'Pulse',
    tagline:
      'An ECG monitor — the trace draws with progress, the heart beats at the shown bpm; code red at max.',
    component: SliderPulse,
    props: { label: 'Heart rate' },
    initial: 45,
  },
  {
    name: 'Bloom',
    tagline: 'A vine growing through soil, leaves sprouting as it passes; the bud flowers at max.',
    component: SliderBloom,
    props: { label: 'Growth' },
    initial: 35,
  },
  {
    name: 'Frost',
    tagline: 'Faceted ice creeping toward absolute zero — snowfall and crystal spikes at max.',
    component: SliderFrost,
    props: { label: 'Chill' },
    initial: 50,
  },
]
