import type { LocaleCode } from '@/foundation/i18n/locales'
import type { KnowledgeArticleId } from '@/foundation/navigation/knowledgeArticleIds'

export interface KnowledgeArticleText {
  title: string
  summary: string
  /** Only for the search. */
  keywords: string[]
}

interface KnowledgeArticleRecord {
  icon: string
  text: Record<LocaleCode, KnowledgeArticleText>
}

/** English searches find the article in every language. */
const COMPACTION_TERMS = ['context compacted', 'compacted context', 'compaction', 'context window']

/** The body of an article is `bodies/<id>/<locale>.md`. */
export const KNOWLEDGE_ARTICLES: Record<KnowledgeArticleId, KnowledgeArticleRecord> = {
  'context-compaction': {
    icon: 'icon-[solar--history-linear]',
    text: {
      en: {
        title: 'What does “Context compacted” mean?',
        summary:
          'Why long conversations get summarised, what the rose edge beside the messages means, and how to keep answers accurate after that.',
        keywords: [
          'context compacted',
          'compacted context',
          'compaction',
          'summarized context',
          'you are reading summarized context',
          'context window',
          'long conversation',
          'conversation summary',
          'model forgot',
          'older messages',
          'dashed rose line',
          'history icon',
        ],
      },
      fa: {
        title: '«بخش قدیمی‌تر خلاصه شده» یعنی چه؟',
        summary:
          'چرا گفت‌وگوهای بلند خلاصه می‌شوند، لبهٔ گل‌بهی کنار پیام‌ها چه می‌گوید و چطور پس از آن هم پاسخ دقیق بگیرید.',
        keywords: [
          'خلاصه سازی',
          'فشرده سازی',
          'پنجره زمینه',
          'گفتگوی طولانی',
          'خلاصه گفتگو',
          'مدل فراموش کرد',
          'پیام های قدیمی',
          'خط چین صورتی',
          'نماد تاریخچه',
          ...COMPACTION_TERMS,
        ],
      },
      ar: {
        title: 'ما معنى «تم تلخيص السياق»؟',
        summary: 'لماذا تُلخَّص المحادثات الطويلة، وما معنى الفاصل الوردي، وكيف تبقى الإجابات دقيقة بعد ظهوره.',
        keywords: [
          'ضغط السياق',
          'سياق ملخص',
          'نافذة السياق',
          'محادثة طويلة',
          'ملخص المحادثة',
          'النموذج نسي',
          'الرسائل الأقدم',
          'خط وردي متقطع',
          'أيقونة السجل',
          ...COMPACTION_TERMS,
        ],
      },
      es: {
        title: '¿Qué significa «Contexto resumido»?',
        summary:
          'Por qué se resumen las conversaciones largas, qué indica el borde rosado y cómo seguir recibiendo respuestas precisas cuando aparece.',
        keywords: [
          'contexto compactado',
          'compactación',
          'ventana de contexto',
          'conversación larga',
          'resumen de la conversación',
          'el modelo olvidó',
          'mensajes anteriores',
          'línea rosa discontinua',
          'icono de historial',
          ...COMPACTION_TERMS,
        ],
      },
      ja: {
        title: '「文脈を要約しました」とは？',
        summary: '長い会話が要約される理由、ローズ色の境目の意味、その後も正確な回答を得る方法を説明します。',
        keywords: [
          'コンテキスト圧縮',
          '要約済み',
          'コンテキストウィンドウ',
          '長い会話',
          '会話の要約',
          'モデルが忘れた',
          '古いメッセージ',
          'ピンクの破線',
          '履歴アイコン',
          ...COMPACTION_TERMS,
        ],
      },
      vi: {
        title: '“Ngữ cảnh đã được tóm\u00a0tắt” nghĩa là gì?',
        summary:
          'Vì sao trò chuyện dài được tóm tắt, đường viền hồng có ý nghĩa gì và cách giữ câu trả lời chính xác sau đó.',
        keywords: [
          'nén ngữ cảnh',
          'ngữ cảnh tóm tắt',
          'cửa sổ ngữ cảnh',
          'trò chuyện dài',
          'bản tóm tắt',
          'mô hình quên',
          'tin nhắn cũ',
          'đường hồng nét đứt',
          'biểu tượng lịch sử',
          ...COMPACTION_TERMS,
        ],
      },
    },
  },
}
