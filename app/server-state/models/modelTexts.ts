type ModelTexts = Record<string, { displayName?: string; description?: string } | undefined>

/** By locale and model name. Other locales use the catalogue's texts. */
export const MODEL_TEXTS: Record<string, ModelTexts | undefined> = {
  fa: {
    'alder-4': { description: 'مدل نمونه: دقیق در متن‌های بلند و کار با ابزارها.' },
    'alder-4-mini': { description: 'مدل نمونه: سریع و ارزان برای پرسش‌های روزمره.' },
    'alder-3': { description: 'مدل نمونه: نسل پیشین، برای پروژه‌های قدیمی.' },
    'birch-2.5': { description: 'مدل نمونه: همه‌کاره و خوش‌قلم در زبان‌های بسیار.' },
    'birch-2.5-flash': { description: 'مدل نمونه: تقریباً بی‌درنگ پاسخ می‌دهد.' },
    'birch-studio': { description: 'مدل نمونه: از روی توصیف، تصویر می‌سازد.' },
    'cedar-pro': { description: 'مدل نمونه: کتاب‌های کامل و جدول‌های بلند را می‌خواند.' },
    'cedar-lite': { description: 'مدل نمونه: کارهای سبک با هزینهٔ کم.' },
    'cedar-next': { description: 'مدل نمونه: نخستین نگاه به نسل آینده.' },
    'dogwood-70b': { description: 'مدل نمونه: با وزن‌های باز، خوب در خلاصه‌نویسی.' },
    'dogwood-8b': { description: 'مدل نمونه: کوچک، با وزن‌های باز، برای کارهای ساده.' },
    'elm/reasoner': { description: 'مدل نمونه: ریاضی و منطق، گام‌به‌گام.' },
    'elm-chat': { description: 'مدل نمونه: گفت‌وگوی دوستانه و کد ساده.' },
    'fir-max': { description: 'مدل نمونه: توانا در زبان‌های آسیایی و جدول‌ها.' },
    'fir-coder': { description: 'مدل نمونه: کد می‌نویسد، توضیح می‌دهد و اشکالش را رفع می‌کند.' },
    'ginkgo-3': { description: 'مدل نمونه: پاسخ‌های سرراست با کمی شوخ‌طبعی.' },
    'ginkgo-3-heavy': { description: 'مدل نمونه: برای مسئله‌های دشوار وقت می‌گذارد.' },
    'hazel-sonar': { description: 'مدل نمونه: اول جست‌وجو می‌کند و منابعش را نشان می‌دهد.' },
    'hazel-deep': { description: 'مدل نمونه: گزارش‌های بلند از منابع بسیار.' },
    'ivy-k2': { description: 'مدل نمونه: صبور در کارهای بلند و ابزارهای بسیار.' },
    'ivy-k1': { description: 'مدل نمونه: در پایان فصل از فهرست برداشته می‌شود.' },
    'juniper-omni': { description: 'مدل نمونه: تصویر، سند و متن در یک گفت‌وگو.' },
    'juniper-edge': { description: 'مدل نمونه: کوچک، و صادق دربارهٔ آنچه نمی‌داند.' },
    'kapok-community': { description: 'مدل نمونه: ساختهٔ داوطلبان، هر هفته متفاوت.' },
  },
}
