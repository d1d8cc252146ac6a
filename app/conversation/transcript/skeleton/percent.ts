/** `0.6237` is drawn as `62.4%`. */
export const percent = (fraction: number) => `${Math.round(fraction * 1000) / 10}%`
