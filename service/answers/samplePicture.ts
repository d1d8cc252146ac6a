import { crc32, deflateSync } from 'node:zlib'

const WIDTH = 720
const HEIGHT = 480

export const samplePicture = (seed: number) =>
  new Response(paintPicture(Number.isFinite(seed) ? seed : 0), {
    headers: {
      'content-type': 'image/png',
      'cache-control': 'public, max-age=31536000, immutable',
      'cross-origin-resource-policy': 'cross-origin',
    },
  })

/** Paints hills under an evening sky, different ones for every seed, as a PNG. */
export function paintPicture(seed: number): Uint8Array<ArrayBuffer> {
  const hue = 195 + ((seed * 37) % 130)
  const sky = [colour(hue, 0.55, 0.28), colour(hue + 50, 0.75, 0.78)]
  const hills = [0, 1, 2, 3].map((layer) => ({
    colour: colour(hue + 20 + layer * 9, 0.42, 0.52 - layer * 0.12),
    height: (x: number) =>
      HEIGHT * (0.52 + layer * 0.12) +
      Math.sin(x / (150 - layer * 22) + seed * (layer + 1)) * (46 - layer * 6) +
      Math.sin(x / 47 + seed + layer * 2) * 9,
  }))
  const sun = { x: WIDTH * (0.25 + ((seed * 13) % 50) / 100), y: HEIGHT * 0.34, radius: 62 }

  const pixels = Buffer.alloc(HEIGHT * (1 + WIDTH * 3))
  for (let x = 0; x < WIDTH; x++) {
    const tops = hills.map((hill) => hill.height(x))
    for (let y = 0; y < HEIGHT; y++) {
      const hill = hills[tops.findLastIndex((top) => y > top)]
      const fade = y / HEIGHT
      const inSun = Math.hypot(x - sun.x, y - sun.y) < sun.radius
      const [red, green, blue] = hill?.colour ?? (inSun ? [255, 244, 214] : mix(sky[0]!, sky[1]!, fade * 1.6))
      pixels.set([red!, green!, blue!], y * (1 + WIDTH * 3) + 1 + x * 3)
    }
  }

  const header = Buffer.alloc(13)
  header.writeUInt32BE(WIDTH, 0)
  header.writeUInt32BE(HEIGHT, 4)
  header.set([8, 2, 0, 0, 0], 8)
  const file = Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(pixels, { level: 3 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
  return new Uint8Array(file)
}

function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const frame = Buffer.alloc(8)
  frame.writeUInt32BE(data.length, 0)
  frame.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)])
}

function colour(hue: number, saturation: number, lightness: number) {
  const strength = saturation * Math.min(lightness, 1 - lightness)
  return [0, 8, 4].map((offset) => {
    const position = (offset + hue / 30) % 12
    return Math.round(255 * (lightness - strength * Math.max(-1, Math.min(position - 3, 9 - position, 1))))
  })
}

const mix = (from: number[], to: number[], share: number) =>
  from.map((value, index) => Math.round(value + (to[index]! - value) * Math.min(share, 1)))
