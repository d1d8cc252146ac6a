import type { Asset } from '../../api/records'
import { paintPicture } from '../answers/samplePicture'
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
const REPORTS = MONTHS.flatMap((month, index) => [
  [`گزارش فروش ${month}.csv`, `هفته,فروش\nاول,${210 + index * 13}\nدوم,${240 + index * 9}\n`],
  [`یادداشت ${month}.txt`, `کارهای ${month}: مرور قیمت‌ها، سفارش آرد، و یک روز استراحت.\n`],
  [`orders-${index + 1}.csv`, `order,total\n${1000 + index * 37},${55 + index * 4}\n`],
])

/** Enough for a second page in the list of uploaded files. */
export function seedFiles(services: Pick<Services, 'store' | 'origin'>, ownerId: string): Asset[] {
  const pictures = PICTURES.map((name, index) => ({
    name,
    mediaType: 'image/png',
    bytes: paintPicture(index + 3),
  }))
  const texts = [...TEXTS, ...REPORTS].map(([name, text]) => ({
    name: name!,
    mediaType: name!.endsWith('.csv') ? 'text/csv' : 'text/plain',
    bytes: new TextEncoder().encode(text),
  }))
  const nameless = { name: null, mediaType: 'text/plain', bytes: new TextEncoder().encode('Pasted text\n') }
  return [...pictures, ...texts, nameless].map((file, index) =>
    saveFile(services, ownerId, { ...file, createdAt: daysAgo(2 + index * 6.5) }),
  )
}
