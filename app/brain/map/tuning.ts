/** Lengths are graph units (one CSS pixel at zoom 1), except in the groups that say screen pixels. */
export const BRAIN_GRAPH_TUNING = {
  // Forces.
  charge: -200,
  chargeSizeGain: 0.5,
  linkRest: 20,
  linkStrength: 2,
  linkDegreeNormalised: true,
  collideStrength: 0.7,
  collideMaxNodes: 400,
  nodeGap: 14,
  gravity: 0.12,
  labelCollideWidth: 84,
  reserveNamesForEveryone: false,

  // Simulation.
  velocityDecay: 0.45,
  alphaDecay: 0.011,
  warmupAlphaDecay: 0.025,
  cooldownMs: 35_000,
  dragVelocityDecay: 0.74,
  fling: 0.55,
  warmupTicksMin: 60,
  warmupTicksMax: 280,
  warmupPairBudget: 4e6,

  // Discs and links.
  radiusMin: 6.5,
  radiusMax: 26,
  hubDegree: 5,
  collar: 4,
  collarSelected: 8,
  linkInset: 2,
  linkArrowInset: 5,

  // Labels and hit targets, in screen pixels.
  hitMinPx: 11,
  labelFont: 11,
  labelFontGain: 1.75,
  labelLine: 1.25,
  labelGap: 6,
  labelPad: 4,
  labelMaxLines: 3,
  focusLabelMax: 208,

  // How many labels show.
  labelMinScale: 0.25,
  labelAlwaysMax: 48,
  labelBudgetBase: 18,
  labelBudgetPerScale: 30,
  labelBudgetZoomFloor: 0.6,

  // Emphasis.
  linkRestOpacity: 0.38,
  dimOpacity: 0.15,
  hoverDimOpacity: 0.2,
  fadeMs: 260,
  pulseMs: 1400,

  // Camera; the padding is in screen pixels.
  fitMaxZoom: 1.6,
  fitPadding: 90,
  singleNodeZoom: 1.4,
  minZoom: 0.08,
  maxZoom: 5,
}

export type BrainGraphTuning = typeof BRAIN_GRAPH_TUNING
