import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { EXTERNAL_LINKS } from '@/foundation/navigation/siteLinks'
import { useLaboratoryOverlay } from '@/foundation/overlays/useLaboratoryOverlay'
import { useExternalLinks } from '@/foundation/platform/useExternalLinks'
import { modelPagePath } from '@/models/public-page/modelPagePath'
import type { CommandEntry } from './CommandEntry'

export function useNavigationCommands() {
  const router = useRouter()
  const { openLaboratory } = useLaboratoryOverlay()
  const links = useExternalLinks()
  const address = EXTERNAL_LINKS.feedback

  const feedback: CommandEntry = {
    id: 'feedback',
    icon: 'icon-[solar--user-speak-rounded-bold]',
    labelKey: 'submit-your-feedback',
    keywords: 'suggest report idea',
    run: () =>
      links.isIntercepted(address) ? links.open(address) : window.open(address, '_blank', 'noopener'),
  }

  return computed<CommandEntry[]>(() => [
    {
      id: 'models',
      icon: 'icon-[solar--cpu-bolt-bold]',
      keywords: 'gallery catalog ai',
      run: () => router.push(modelPagePath()),
    },
    {
      id: 'laboratory',
      icon: 'icon-[solar--test-tube-bold]',
      labelKey: 'laboratory',
      keywords: 'lab showcase features tour',
      run: () => openLaboratory(),
    },
    ...(address ? [feedback] : []),
  ])
}
