/*
 * Shows notices by kind of account: "demo" gets the planned work, "trouble" gets the troubles
 * followed by the planned work, and others get a reply without a list.
 */
import { AlertServiceHttpClient, type Alert } from '@/service-definitions/alert.v1'
import { implement } from '../server/implement'

const planned: Alert = {
  type: 'INFO',
  message:
    'В ночь на воскресенье обновляем серверы баз данных. Сайты будут недоступны **до пяти минут**, <a href="/info">подробности</a>.',
}
/**
 * The last one has no `type`, so whoever shows the list has to cope with that.
 */
const troubles: Alert[] = [
  { type: 'DANGER', message: 'Не работает отправка почты на сервере **vh214**. Чиним, ждём восстановления к 18:00.' },
  { type: 'WARNING', message: 'Ответы на тикеты сегодня занимают больше обычного.' },
  { type: 'SUCCESS', message: 'Панель снова работает без задержек.' },
  { message: 'Телефонная линия поддержки закрыта в праздники, тикеты отвечаем как всегда.' },
]

export default implement(AlertServiceHttpClient, {
  getList: (_, { kind }) =>
    kind === 'trouble' ? { alert: [...troubles, planned] } : kind === 'demo' ? { alert: [planned] } : {},
})
