import { t } from '@/core/text/i18n'
import type { ReactionType } from '@/service-definitions/helpdesk.v1'

export enum PositiveReactionReason {
  QuickAnswer = 'quick_answer',
  ProfessionalHelp = 'professional_help',
  TaskSolved = 'task_solved',
  DetailedAnswer = 'detailed_answer',
  EducationalAnswer = 'educational_answer',
  NiceTalking = 'nice_talking',
}
export enum NegativeReactionReason {
  LongAnswer = 'long_answer',
  IncompleteAnswer = 'incomplete_answer',
  TaskNotSolved = 'task_not_solved',
  UnpleasantTalking = 'unpleasant_talking',
  WrongAnswer = 'wrong_answer',
}

interface Reason {
  value: PositiveReactionReason | NegativeReactionReason
  label: () => string
  icon: string
  /** The icon's colour while the reason is chosen. */
  color: string
}

/** What the customer may say about a rating, in the order of the menu. */
export const reactionReasons: Record<ReactionType, Reason[]> = {
  LIKE: [
    {
      value: PositiveReactionReason.QuickAnswer,
      label: () => t('Быстрый ответ'),
      icon: 'timer-16-outlined',
      color: 'text-warning',
    },
    {
      value: PositiveReactionReason.ProfessionalHelp,
      label: () => t('Профессиональная помощь'),
      icon: 'settings-16-outlined',
      color: 'text-info',
    },
    {
      value: PositiveReactionReason.TaskSolved,
      label: () => t('Задача решена'),
      icon: 'checkCircle-16-outlined',
      color: 'text-success',
    },
    {
      value: PositiveReactionReason.DetailedAnswer,
      label: () => t('Развернутый ответ'),
      icon: 'edit-16-outlined',
      color: 'text-info',
    },
    {
      value: PositiveReactionReason.EducationalAnswer,
      label: () => t('Познавательный ответ'),
      icon: 'eduHat-16-outlined',
      color: 'text-primary',
    },
    {
      value: PositiveReactionReason.NiceTalking,
      label: () => t('Приятное общение'),
      icon: 'happyFace-16-outlined',
      color: 'text-success',
    },
  ],
  DISLIKE: [
    {
      value: NegativeReactionReason.LongAnswer,
      label: () => t('Долгий ответ'),
      icon: 'alarmClock-16-outlined',
      color: 'text-error',
    },
    {
      value: NegativeReactionReason.IncompleteAnswer,
      label: () => t('Неполный ответ'),
      icon: 'faq-16-outlined',
      color: 'text-warning',
    },
    {
      value: NegativeReactionReason.TaskNotSolved,
      label: () => t('Задача не решена'),
      icon: 'attention-16-outlined',
      color: 'text-primary',
    },
    {
      value: NegativeReactionReason.UnpleasantTalking,
      label: () => t('Неприятное общение'),
      icon: 'messageAttention-16-outlined',
      color: 'text-info',
    },
    {
      value: NegativeReactionReason.WrongAnswer,
      label: () => t('Неправильный ответ'),
      icon: 'incorrect-16-outlined',
      color: 'text-error',
    },
  ],
}
