/** The web interface of the site profiler: it is installed once for the account, which takes minutes. */
import type { ProfilerGuiStage } from '@/service-definitions/site.v1'

export const ProfilerGuiSettings = {
  /** In ms, between two questions for the stage of its installation. */
  GuiUpdateTimeout: 15_000,
  /** The notice by which the layout knows that somebody waits for the end. */
  NoticeKey: 'shouldShowTilvoGuiNotice',
} as const

type Stage = ProfilerGuiStage | undefined
export const isGuiInstalling = (stage: Stage) => Boolean(stage?.installing)
export const isGuiNotInstalled = (stage: Stage) => Boolean(stage?.not_installed)
export const isGuiFirstInstallation = (stage: Stage) => stage?.not_installed?.first_installation === true
export const isGuiFailed = (stage: Stage) => Boolean(stage?.error)
export const isGuiCompleted = (stage: Stage) => Boolean(stage?.completed)
export const getGuiLogin = (stage: Stage) => stage?.completed?.login ?? ''
export const getGuiPassword = (stage: Stage) => stage?.completed?.password ?? ''
