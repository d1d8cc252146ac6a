import type { Asset } from '../../api/records'
import { paintPicture } from '../answers/samplePicture'
import { toPdf } from '../exports/pdf/toPdf'
import { saveFile } from '../files'
import type { Services } from '../route'
import { daysAgo } from './daysAgo'

const PICTURES = ['طرح اول پوستر.png', 'طرح دوم پوستر.png', 'roof garden in June.png', 'عکس کارگاه.png']

const TEXTS = [
  ['برنامهٔ جشنواره.csv', 'روز,فیلم,ساعت\nپنجشنبه,پل چوبی,19\nجمعه,کوچهٔ بن‌بست,20\n'],
  ['یادداشت‌های جلسه.md', '# جلسهٔ سه‌شنبه\n\n- بودجه تأیید شد\n- چاپ پوستر تا یکشنبه\n'],
  ['Reading list.txt', 'The Hidden Life of Trees\nA Pattern Language\n'],
  ['invoice-1043.csv', 'item,count,price\nposter,40,120\nflyer,500,9\n'],
]

const MONTHS = ['فروردین', 'اردیبهشت', 'خرداد', 'تیر', 'مرداد', 'شهریور', 'مهر', 'آبان', 'آذر']
const NOTES = MONTHS.map((month) => [
  `یادداشت ${month}.txt`,
  `کارهای ${month}: مرور قیمت‌ها، سفارش آرد، و یک روز استراحت.\n`,
])

/** More than any sample model takes. */
const OVERSIZE_BYTES = 21 * 1024 * 1024

type SampleFile = Parameters<typeof saveFile>[2]

/** Enough for a second page in the list of uploaded files; most are of kinds that the default model takes. */
export async function drawSampleFiles(): Promise<SampleFile[]> {
  const pictures = PICTURES.map((name, index) => ({
    name,
    mediaType: 'image/png',
    bytes: paintPicture(index + 3),
  }))
  const texts = [...TEXTS, ...NOTES].map(([name, text]) => ({
    name: name!,
    mediaType: name!.endsWith('.csv') ? 'text/csv' : 'text/plain',
    bytes: new TextEncoder().encode(text),
  }))
  const nameless = { name: null, mediaType: 'text/plain', bytes: new TextEncoder().encode('Pasted text\n') }
  const report = await toPdf(
    'گزارش فروش',
    [
      {
        role: 'USER',
        createdAt: daysAgo(30),
        author: 'مینا',
        content: 'فروش این ماه از ماه پیش بیشتر بود.',
        files: [],
      },
    ],
    async () => null,
  )
  const pdf = (name: string, bytes: Uint8Array = report) => ({ name, mediaType: 'application/pdf', bytes })
  const monthly = MONTHS.flatMap((month, index) => [
    pdf(`گزارش فروش ${month}.pdf`),
    { ...pictures[index % pictures.length]!, name: `ویترین ${month}.png` },
  ])
  const oversized = pdf('Scanned archive.pdf', padPdf(report, OVERSIZE_BYTES))
  return [...pictures, texts[0]!, oversized, ...monthly, ...texts.slice(1), nameless]
}

/** Blanks before the trailer's last line move no offset, so the file still opens. */
function padPdf(bytes: Uint8Array, padding: number) {
  const at = Buffer.from(bytes).lastIndexOf('startxref')
  return Buffer.concat([bytes.subarray(0, at), Buffer.alloc(padding, '\n'), bytes.subarray(at)])
}

export function seedFiles(
  services: Pick<Services, 'store' | 'origin'>,
  ownerId: string,
  files: SampleFile[],
): Asset[] {
  return files.map((file, index) =>
    saveFile(services, ownerId, { ...file, createdAt: daysAgo(2 + index * 6.5) }),
  )
}
