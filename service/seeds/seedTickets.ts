import { withDiagnostics } from '../../api/supportMessage'
import type { ServiceUser } from '../route'
import type { Store } from '../store'
import { addTicketMessage, STAFF } from '../support'
import { daysAgo } from './daysAgo'

/** Oldest first. The person and the staff take turns, the person begins. */
const TICKETS = [
  {
    status: 'resolved',
    topic: 'billing',
    days: 40,
    turns: [
      'ستاره‌های ماه گذشته دو بار از حسابم کم شده است. می‌شود بررسی کنید؟',
      'درست می‌گویید، یک پرسش دو بار حساب شده بود. ستاره‌ها به حسابتان برگشت.',
    ],
  },
  {
    status: 'on_hold',
    topic: 'other',
    days: 12,
    turns: [
      'Can a whole folder be exported at once, as one PDF?',
      'Not yet. I have passed it on to the team and will write here when I hear back.',
      'Thank you, I will wait.',
    ],
  },
  {
    status: 'pending',
    topic: 'bug',
    days: 3,
    isUnread: true,
    turns: [
      'وقتی یک فایل CSV بزرگ پیوست می‌کنم، بارگذاری نیمه‌کاره می‌ماند.',
      'ممنون که خبر دادید. حجم فایل چقدر است و با کدام مرورگر کار می‌کنید؟',
    ],
  },
  {
    status: 'open',
    topic: 'privacy',
    days: 1,
    turns: ['اعضای فضای کاری فایل‌هایی را که بارگذاری کرده‌ام می‌بینند؟'],
  },
  {
    status: 'new',
    topic: 'account',
    days: 0.1,
    turns: ['می‌خواهم نشانی ایمیل حسابم را عوض کنم. از کجا شروع کنم؟'],
  },
]

/** One ticket in every status. */
export function seedTickets(store: Store, user: ServiceUser) {
  for (const { status, topic, days, turns, isUnread } of TICKETS) {
    const id = crypto.randomUUID()
    store.insert('tickets', { id, userId: user.uid, status, createdAt: daysAgo(days) })
    turns.forEach((text, turn) => {
      const author =
        turn % 2 ? { ...STAFF, isRead: isUnread ? 0 : 1 } : { author: 'customer', authorName: user.name }
      const content = turn === 0 ? withDiagnostics(text, [`Topic: ${topic}`, `User ID: ${user.uid}`]) : text
      addTicketMessage(store, id, { ...author, content, createdAt: daysAgo(days - turn * 0.2) })
    })
  }
}
