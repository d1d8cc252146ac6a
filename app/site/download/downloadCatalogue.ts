import { useUserAgent } from '@/foundation/platform/useUserAgent'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

export type DesktopPlatform = 'windows' | 'macos' | 'linux'

/** Its name and description are the texts `page.download.<id>.name` and `.description`. */
export interface DesktopBuild {
  id: string
  platform: DesktopPlatform
  format: string
  filePattern: string
  /** Texts below `page.download.requirements`. */
  requirements: string[]
}

/** The name of a platform is the text `page.download.platform.<id>`. */
export const PLATFORM_BRANDS = { windows: 'windows', macos: 'apple', linux: 'linux' } as const

const PLATFORMS_BY_QUERY = new Map<string, DesktopPlatform>([
  ['windows', 'windows'],
  ['win', 'windows'],
  ['mac', 'macos'],
  ['macos', 'macos'],
  ['darwin', 'macos'],
  ['linux', 'linux'],
])

/** The first build of a platform is the one that is featured. */
export const DESKTOP_BUILDS: DesktopBuild[] = [
  {
    id: 'windows',
    platform: 'windows',
    format: 'EXE',
    filePattern: 'Zorvan-Setup-<version>.exe',
    requirements: ['windows-os', 'processor-64bit', 'ram'],
  },
  {
    id: 'mac-arm64',
    platform: 'macos',
    format: 'DMG',
    filePattern: 'Zorvan-<version>-arm64.dmg',
    requirements: ['macos-os', 'apple-silicon-mac', 'ram'],
  },
  {
    id: 'mac-x64',
    platform: 'macos',
    format: 'DMG',
    filePattern: 'Zorvan-<version>.dmg',
    requirements: ['macos-os', 'intel-mac', 'ram'],
  },
  {
    id: 'linux-appimage',
    platform: 'linux',
    format: 'AppImage',
    filePattern: 'Zorvan-<version>-x86_64.AppImage',
    requirements: ['linux-64bit', 'fuse', 'ram'],
  },
  {
    id: 'linux-deb',
    platform: 'linux',
    format: 'DEB',
    filePattern: 'Zorvan-<version>-amd64.deb',
    requirements: ['debian-compat', 'processor-64bit', 'ram'],
  },
  {
    id: 'linux-rpm',
    platform: 'linux',
    format: 'RPM',
    filePattern: 'Zorvan-<version>-x86_64.rpm',
    requirements: ['fedora-compat', 'processor-64bit', 'ram'],
  },
]

const onDownloadHost = (path: string) => new URL(`/zorvan/apps/${path}`, runtimeConfig().DOWNLOAD_HOST).href

export const androidApkUrl = () => onDownloadHost('android/latest.apk')

export const desktopFileName = (build: DesktopBuild) =>
  build.filePattern.replace('<version>', runtimeConfig().DESKTOP_APP_VERSION)

export const desktopBuildUrl = (build: DesktopBuild) => onDownloadHost(`desktop/${desktopFileName(build)}`)

export const desktopBuildsFor = (platform?: DesktopPlatform) =>
  DESKTOP_BUILDS.filter((build) => build.platform === platform)

export const defaultDesktopBuild = (platform?: DesktopPlatform) =>
  desktopBuildsFor(platform)[0] ?? DESKTOP_BUILDS[0]!

/** Reads the `platform` query parameter; of a repeated one, the first value. */
export function normalizeDownloadPlatform(value: unknown): DesktopPlatform | undefined {
  const first: unknown = Array.isArray(value) ? value[0] : value
  return typeof first === 'string' ? PLATFORMS_BY_QUERY.get(first.toLowerCase()) : undefined
}

export function detectDesktopPlatform(): DesktopPlatform | undefined {
  const { isWindows, isMacOS, isLinux } = useUserAgent()
  if (isWindows.value) return 'windows'
  if (isMacOS.value) return 'macos'
  return isLinux.value ? 'linux' : undefined
}
